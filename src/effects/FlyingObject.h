#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Ease.h"

// A coin or a star of the interface that flies to its counter in an arc, and is gone after one flight.
class FlyingObject : public Engine::Component {
public:
    // The target swells for a moment on arrival, if wanted.
    void DoFlyAnimation(Engine::SceneObject* toPosition, Engine::Action onDone = {}, bool targetAnim = false);

    float destroyExtraTime = 0;  // that it stays after its flight
    float flyDuration = 0.7f;
    float curveOffset = 0;
    float curveMidPoint = 0.5f;  // where on the way the arc is widest
    Engine::Ease easeType = Engine::Ease::OutQuad;

    BOOST_DESCRIBE_CLASS(FlyingObject, (Engine::Component),
                         (destroyExtraTime, flyDuration, curveOffset, curveMidPoint, easeType), (), ())
};
