/*
 * Sends objects along a three-point curve, either with a configured random lift or with a bend
 * worked out from the middle point.
 */
#include "core/FlyToTarget.h"

#include "engine/system/Random.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(FlyToTargetConfiguration)
REGISTER_CLASS(FlyToTarget)

using Engine::Vector3;

void FlyToTarget::FlyTo(Vector3 target, const std::vector<Engine::Action>& onPreActions, Engine::Action onDone) {
    // These run at once, before the object has moved.
    for (const Engine::Action& action : onPreActions) action();

    // The flight starts from this nearer depth and returns to the target's: from z 0 to a target
    // at z 0 it runs from -100.1 to -0.1.
    Host()->SetPosition(Host()->Position() - Vector3(0, 0, 100));
    const Vector3 offset(0, 0, -0.1f);
    const Vector3 start = Host()->Position() + offset;
    const Vector3 end = target + offset;
    Vector3 middle = Engine::Lerp(start, end, _configuration.middlePoint);
    // The lift is random within the range, and with the default of -1 to 1 it may also lower the
    // middle.
    middle.y += Engine::Random::Float(_configuration.upRandom.x, _configuration.upRandom.y);

    const Engine::Tween flight =
        Engine::Path(Host(), {start, middle, end}, _configuration.flyAnimationTime, Engine::PathKind::CatmullRom, 10);
    // Without a curve the tween keeps its default ease.
    if (!_configuration.flyMovementEase.Empty()) flight.SetEase(_configuration.flyMovementEase);
    flight.OnComplete(std::move(onDone));
}

Engine::Tween GemvaleTools::MoveTweenActionWithPath(Engine::SceneObject* objectToMove, Vector3 finalPosition,
                                                    float animDuration, float curveOffset, float middlePointPos,
                                                    Engine::Action _onDone) {
    const Vector3 start = objectToMove->Position();
    const Vector3 middle = Engine::Lerp(start, finalPosition, middlePointPos);
    // The bend follows from the middle's own coordinates, not from the way's: flights from one place fan out.
    const Vector3 bend = Engine::Normalised({middle.y, middle.x, middle.z});
    // A middle of (3, 4, 0) gives the bend (0.8, 0.6, 0); with an offset of 2 the control point is
    // (1.4, 2.8, -1).
    const Vector3 control = middle - bend * curveOffset - Vector3(0, 0, 1);
    return Engine::Path(objectToMove, {start, control, finalPosition}, animDuration, Engine::PathKind::CatmullRom, 10)
        .OnComplete(std::move(_onDone));
}

}  // namespace Gemvale::Core::Utils
