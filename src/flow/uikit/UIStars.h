#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace Engine {
class Text;
}

// The counter of the player's stars, to which new ones fly.
class UIStars : public Engine::Component {
public:
    float animationDuration = 1;  // seconds

    void SetStars(int stars);
    void UpdateStarsWithSaveGame();
    // One star flies from the first object to the second.
    void StarsAnimation(Engine::SceneObject* origin, Engine::SceneObject* destination, Engine::Action onDone = {});

    void OnCreate() override { SetStars(0); }

private:
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::SceneObject> effectStar;

    BOOST_DESCRIBE_CLASS(UIStars, (Engine::Component), (animationDuration), (), (text, effectStar))
};
