#include "story/camera/MapCamera.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "story/camera/CameraLimits.h"
#include "story/camera/DragableCamera.h"

REGISTER_CLASS(MapCamera)

namespace {

Engine::Area ViewportAreaOf(const Engine::Camera& camera, const Engine::Bounds& object) {
    Engine::Vector2 min(1e9f), max(-1e9f);
    for (int corner = 0; corner < 8; corner++) {
        const Engine::Vector3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
        const Engine::Vector2 seen(camera.WorldToViewport(object.centre + object.size * side));
        min = glm::min(min, seen);
        max = glm::max(max, seen);
    }
    return {min, max - min};
}

}  // namespace

MapCamera* MapCamera::Main() {
    const Engine::Camera* camera = Engine::MainCamera();
    return camera ? camera->Get<MapCamera>() : nullptr;
}

void MapCamera::MoveToTarget(Engine::Vector3 position, float time, float distance, Engine::Ease easeType,
                             Engine::Action onComplete) {
    const Engine::Ray view{Host()->Position(), Host()->Forward()};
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
        moveTween = {};
        onComplete();
    });
}

void MapCamera::ShowWithin(const Engine::Area& part, const Engine::Bounds& object, float time) {
    constexpr float Filled = 0.92f, Nearest = 0.75f;  // of the part, and of the present distance
    const auto* camera = Get<Engine::Camera>();
    const Engine::Area seen = ViewportAreaOf(*camera, object);
    if (part.Contains(seen.min) && part.Contains(seen.Max())) return;

    float distance = 0;
    Engine::Plane::Through({0, 1, 0}, object.centre).Raycast({Host()->Position(), Host()->Forward()}, distance);
    const Engine::Vector2 excess = seen.size / (part.size * Filled);
    const float scale = std::max({excess.x, excess.y, Nearest});
    // How far the picture moves for a step to the side and into the depth.
    const auto step = [&](Engine::Vector3 way) {
        return Engine::Vector2(camera->WorldToViewport(object.centre + way) - camera->WorldToViewport(object.centre));
    };
    const Engine::Vector2 offset = (part.Centre() - 0.5f) * scale;
    const Engine::Vector3 target =
        object.centre - Engine::Vector3(offset.x / step({1, 0, 0}).x, 0, offset.y / step({0, 0, 1}).y);
    MoveToTarget(target, time, distance * scale, Engine::Ease::InOutQuad);
}

Engine::Vector3 MapCamera::WithinLimits(Engine::Vector3 position) {
    if (!dragableCamera || !dragableCamera->cameraLimits) return position;
    const Engine::Vector3 before = Host()->Position();
    Host()->SetPosition(position);
    dragableCamera->cameraLimits->Correct();
    position = Host()->Position();
    Host()->SetPosition(before);
    return position;
}
