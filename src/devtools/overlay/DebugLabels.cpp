#include "devtools/overlay/DebugLabels.h"

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "engine/drawing/Screen.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(GameObjectCounter)
REGISTER_CLASS(HUD)

namespace UI = Engine::DebugUI;

namespace {

int CountActive(const Engine::SceneObject* object) {
    if (!object || !object->ActiveSelf()) return 0;
    int count = 1;
    for (const Engine::SceneObject* child : object->Children()) count += CountActive(child);
    return count;
}

}  // namespace

void GameObjectCounter::OnUpdate() {
    children = CountActive(parent);
}

void GameObjectCounter::OnDebugDraw() {
    const float height = float(Engine::Screen::Height() * 2 / 100);
    UI::Label({{1, 0}, {Engine::Screen::Size().x, height}}, "Board gameobjects: " + std::to_string(children),
              {.anchor = UI::TextStyle::Anchor::UpperRight, .size = height, .colour = Engine::Colour{0, 0, 0, 1}});
}

void HUD::OnStart() {
    auto* logic = Match3BoardGameLogic::Instance();
    if (!logic) return;
    if (logic->IsReady()) {
        SubscribeEvents();
    } else {
        logic->OnInitialized.Add(this, [this] { SubscribeEvents(); });
    }
    logic->OnChangeBoard.Add(this, &HUD::HandleChangeBoard);
}

void HUD::SubscribeEvents() {
    const auto* logic = Match3BoardGameLogic::Instance();
    if (!logic || !logic->CurrentBoardData()) return;
    SubscribeEvents(logic->CurrentLoseCondition(), logic->CurrentBoardData()->WinCondition());
}

void HUD::SubscribeEvents(AbstractLoseCondition* limit, AbstractWinCondition* goal) {
    DesubscribeEvents(loseConditions, winConditions);
    loseConditions = limit;
    winConditions = goal;
    if (limit) limit->OnLoseChecked.Add(this, &HUD::HandleOnLoseChecked);
    if (goal) goal->OnWinChecked.Add(this, &HUD::HandleOnWinChecked);
}

void HUD::HandleOnWinChecked() {
    Debug::Log(" HUD: OnWinChecked");
    winChecked = true;
}

void HUD::DesubscribeEvents(AbstractLoseCondition* limit, AbstractWinCondition* goal) {
    if (limit) limit->OnLoseChecked.RemoveAll(this);
    if (goal) goal->OnWinChecked.RemoveAll(this);
}

void HUD::HandleChangeBoard(BoardData* previous, BoardData* current) {
    if (previous) DesubscribeEvents(loseConditions, winConditions);
    if (current) SubscribeEvents(current->LoseCondition(), current->WinCondition());
}

void HUD::OnDebugDraw() {
    constexpr Engine::Area place{{10, 30}, {100, 30}};
    if (winChecked) UI::Label(place, "YOU WIN!!!");
    if (loseChecked) UI::Label(place, "YOU LOSE :(");
}

}  // namespace Gemvale::Core::Utils
