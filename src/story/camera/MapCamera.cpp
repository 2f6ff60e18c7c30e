/*
 * Moves the camera to a point, or to where it looks at a point, without changing its rotation.
 * MoveToTarget works out the standing place and leaves the rest to Move, which corrects it to the
 * limits, ends a running move and starts the new one.
 */
#include "story/camera/MapCamera.h"

#include "engine/drawing/Camera.h"
#include "story/camera/CameraLimits.h"
#include "story/camera/DragableCamera.h"

REGISTER_CLASS(MapCamera)

MapCamera* MapCamera::Main() {
    const Engine::Camera* camera = Engine::MainCamera();
    return camera ? camera->Get<MapCamera>() : nullptr;
}

void MapCamera::MoveToTarget(Engine::Vector3 position, float time, float distance, Engine::Ease easeType,
                             Engine::Action onComplete) {
    const Engine::Ray view{Host()->Position(), Host()->Forward()};
    // Looking straight down from height 12 at a target at height 2 gives 10, so the camera ends at
    // height 12 again.
    if (distance < 0) Engine::Plane::Through({0, 1, 0}, position).Raycast(view, distance);
    Move(position - view.direction * distance, time, easeType, std::move(onComplete));
}

void MapCamera::Move(Engine::Vector3 position, float time, Engine::Ease easeType, Engine::Action onComplete) {
    position = WithinLimits(position);

    // The new move begins where the camera is, not where the old one would have ended; and the old one's callback may
    // itself have started another.
    const Engine::Vector3 start = Host()->Position();
    while (moveTween.IsActive()) std::exchange(moveTween, {}).Kill(true);
    if (dragableCamera) dragableCamera->speed = Engine::Zero;

    Host()->SetPosition(time > 0 ? start : position);
    if (time <= 0) return onComplete();
    moveTween = Engine::MoveWorld(Host(), position, time).SetEase(easeType).OnComplete([this, onComplete] {
        // Cleared before the callback: if that starts another move, its tween must neither meet
        // this one nor be wiped afterwards.
        moveTween = {};
        onComplete();
    });
}

Engine::Vector3 MapCamera::WithinLimits(Engine::Vector3 position) {
    if (!dragableCamera || !dragableCamera->cameraLimits) return position;
    const Engine::Vector3 before = Host()->Position();
    // The limits correct the camera itself, so the goal is tried out on it and the old position
    // put back.
    Host()->SetPosition(position);
    dragableCamera->cameraLimits->Correct();
    position = Host()->Position();
    Host()->SetPosition(before);
    return position;
}
