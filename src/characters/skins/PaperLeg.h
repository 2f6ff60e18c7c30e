#pragma once

#include <boost/describe/class.hpp>

#include "engine/Math.h"
#include "engine/objects/Component.h"

// A leg of a paper figure. Its object lies where the ankle rests; clips only say where the foot goes from there, and
// the leg bends from the hip to it. A step runs along the ground the way the walker heads, not along the paper, so a
// planted foot keeps its spot in every direction, and one clip fits legs of any length. Whoever turns on the spot takes
// small steps.
class PaperLeg : public Engine::Component {
public:
    void OnLateUpdate() override;

private:
    Engine::Ref<Engine::SceneObject> hip;
    Engine::Ref<Engine::SceneObject> thigh, shin, foot;  // children, drawn hanging from their upper joints
    float boneLength = 0.4f;                             // of the thigh, and of the shin

    Engine::Vector3 step{0, 0, 0};  // units forward, units up, degrees by which the toes are raised
    float stride = 1;               // so much of a step is taken

    BOOST_DESCRIBE_CLASS(PaperLeg, (Engine::Component), (), (), (hip, thigh, shin, foot, boneLength, step))
};
