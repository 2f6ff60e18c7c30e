#pragma once

#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

namespace Gemvale::Core::Utils {

// How something flies across the screen.
class FlyToTargetConfiguration {
public:
    FlyToTargetConfiguration() = default;
    FlyToTargetConfiguration(float flyAnimationTime, float middlePoint, Engine::Vector2 upRandom,
                             Engine::Curve flyMovementEase)
        : flyAnimationTime(flyAnimationTime),
          middlePoint(middlePoint),
          upRandom(upRandom),
          flyMovementEase(std::move(flyMovementEase)) {}

    float flyAnimationTime = 1;
    float middlePoint = 0.5f;         // where the path's middle lies: 0 at the start, 1 at the end
    Engine::Vector2 upRandom{-1, 1};  // how far the middle is lifted, from and to
    Engine::Curve flyMovementEase;

    BOOST_DESCRIBE_CLASS(FlyToTargetConfiguration, (), (flyAnimationTime, middlePoint, upRandom, flyMovementEase), (),
                         ())
};

// Lets its object fly in a curve, in front of everything else.
class FlyToTarget : public Engine::Component {
public:
    virtual void SetupFly(const FlyToTargetConfiguration& configuration) { _configuration = configuration; }
    virtual void FlyTo(Engine::Vector3 target, const std::vector<Engine::Action>& onPreActions, Engine::Action onDone);

protected:
    FlyToTargetConfiguration _configuration;

private:
    BOOST_DESCRIBE_CLASS(FlyToTarget, (Engine::Component), (), (_configuration), ())
};

class GemvaleTools {
public:
    // Moves the object along a curve whose bend grows with the offset. Callers set the ease on what they get.
    static Engine::Tween MoveTweenActionWithPath(Engine::SceneObject* objectToMove, Engine::Vector3 finalPosition,
                                                 float animDuration, float curveOffset, float middlePointPos,
                                                 Engine::Action _onDone);
};

}  // namespace Gemvale::Core::Utils
