#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Builds a repaired item's model up without a clip of its own: its parts grow one after the other, and land in a puff.
class CustomizableItemBasicAnimation : public Engine::Component {
public:
    // Gives how many seconds it takes.
    float PlayBuildAnimation();

private:
    float PopIn(Engine::SceneObject* part, float delay);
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
