#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

class DragableCamera;

// Moves the map's camera for the story, never beyond its limits. A new move ends the one before it, with its callback.
class MapCamera : public Engine::Component {
public:
    Engine::Ref<DragableCamera> dragableCamera;

    // The main camera's, or none.
    static MapCamera* Main();

    // Until it looks at a point, from so far away; a negative distance keeps the present one.
    void MoveToTarget(Engine::Vector3 position, float time, float distance, Engine::Ease easeType,
                      Engine::Action onComplete = {});
    // Until it stands at a point. Without a time it is there, and has called back, when this returns.
    void Move(Engine::Vector3 position, float time, Engine::Ease easeType, Engine::Action onComplete = {});

private:
    Engine::Vector3 WithinLimits(Engine::Vector3 position);

    Engine::Tween moveTween;

    BOOST_DESCRIBE_CLASS(MapCamera, (Engine::Component), (dragableCamera), (), ())
};
