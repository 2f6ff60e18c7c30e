#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// What is seen of a move on its way to the board: the move itself is there at once, its light follows in an arc.
class BonusStreak : public Engine::Component {
public:
    void OnStart() override;

private:
    float duration = 0.2f;
    float bend = 0.15f;                     // to one side or the other, as a part of the way
    Engine::Ref<Engine::SceneObject> head;  // inactive until it flies
    Engine::Ref<Engine::SceneObject> impact;

    BOOST_DESCRIBE_CLASS(BonusStreak, (Engine::Component), (), (), (duration, bend, head, impact))
};
