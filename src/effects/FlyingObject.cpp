#include "effects/FlyingObject.h"

#include "engine/objects/Scene.h"
#include "services/PellwynTools.h"

REGISTER_CLASS(FlyingObject)

void FlyingObject::DoFlyAnimation(Engine::SceneObject* toPosition, Engine::Action onDone, bool targetAnim) {
    // Who waits for the arrival is told even when the counter has gone meanwhile.
    const auto arrive = [target = Engine::Ref(toPosition), onDone = std::move(onDone), targetAnim] {
        if (target && targetAnim) {
            Engine::KillAll(target, true);  // the next of several must not find it swollen
            Engine::ScaleTo(target, target->LocalScale().x + 0.5f, 0.2f).SetLoops(2, Engine::LoopKind::Yoyo);
        }
        onDone();
    };
    PellwynTools::MoveTweenActionWithPath(Host(), toPosition->Position(), flyDuration, curveOffset, curveMidPoint,
                                          arrive);
    Engine::Destroy(Host(), flyDuration + destroyExtraTime);
}
