#include "story/hud/MapLevelButton.h"

#include "engine/animation/StateMachine.h"
#include "engine/ui/Text.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/state/Savegame.h"
#include "story/chapters/CurrentChapter.h"

REGISTER_CLASS(MapLevelButton)

void MapLevelButton::OnCreate() {
    UpdateLevelButtonWithSaveGame();
    auto* button = GetInParents<UIButtonClick>();
    if (button) button->onClick.Add(this, [this](const auto&, auto*) { StopBounce(); });
}

void MapLevelButton::UpdateLevelButtonWithSaveGame() {
    const int level = Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
    if (auto* text = GetInChildren<Engine::Text>()) text->SetContent(std::to_string(level));
}

void MapLevelButton::OnEnable() {
    StopBounce();
    bounceCoroutine = Engine::StartRoutine(this, Bounce());
}

Engine::Routine MapLevelButton::Bounce() {
    co_await Engine::Seconds(CurrentChapter::Index() == 0 ? bounceDelayDay0 : bounceDelay);
    SetBouncing(true);
}

void MapLevelButton::StopBounce() {
    bounceCoroutine.Stop();
    SetBouncing(false);
}

void MapLevelButton::SetBouncing(bool value) {
    if (auto* animator = Get<Engine::StateMachine>()) animator->SetBool("Bounce", value);
}
