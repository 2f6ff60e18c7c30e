#include "flow/uikit/UIStars.h"

#include "effects/FlyingObject.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(UIStars)

void UIStars::SetStars(int stars) {
    if (text) text->SetContent(std::to_string(stars));
}

void UIStars::UpdateStarsWithSaveGame() {
    SetStars(Savegame::Current().starsCount);
}

void UIStars::StarsAnimation(Engine::SceneObject* origin, Engine::SceneObject* destination, Engine::Action onDone) {
    if (!effectStar) return onDone();
    Engine::SceneObject* star = Engine::Instantiate(effectStar, origin);
    star->SetPosition(origin->Position());
    star->Get<FlyingObject>()->DoFlyAnimation(destination, std::move(onDone), true);
}
