#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Builds a repaired item's model up without a clip of its own: its parts pop in one after the other, each out of a
// puff.
class CustomizableItemBasicAnimation : public Engine::Component {
public:
    // Gives how many seconds it takes. What was tried out before stands there already, and only hops.
    float PlayBuildAnimation(bool wasTriedOut = false);

private:
    float PopIn(Engine::SceneObject* part, float delay, float from);
    void ShowEffect(const Engine::SceneObject* part) const;

    float speed = 1;
    Engine::Ref<Engine::SceneObject> buildEffect;
    Engine::Vector3 scaleDirections{1, 1, 1};  // how much each axis shrinks and overshoots
    Engine::Vector3 scaleBuildEffect{1, 1, 1};
    Engine::Ref<Engine::SceneObject> pivot;  // without parts, its first child is the only one
    float pivotsDelay = 0.2f;
    std::vector<Engine::Ref<Engine::SceneObject>> pivots;  // the parts

    BOOST_DESCRIBE_CLASS(CustomizableItemBasicAnimation, (Engine::Component), (), (),
                         (speed, buildEffect, scaleDirections, scaleBuildEffect, pivot, pivotsDelay, pivots))
};
