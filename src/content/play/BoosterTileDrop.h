#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Lets a booster's new tile drop onto the board from above. What was in its place is seen until it lands.
class BoosterTileDrop : public Engine::Component {
public:
    void OnStart() override;

private:
    float height = 6;
    float duration = 0.3f;
    Engine::Ref<Engine::SceneObject> impact;  // inactive until then
    Engine::Ref<Engine::SceneObject> below;

    BOOST_DESCRIBE_CLASS(BoosterTileDrop, (Engine::Component), (), (), (height, duration, impact))
};
