#include "story/camera/CameraNodes.h"

#include "engine/drawing/Camera.h"
#include "story/camera/MapCamera.h"

REGISTER_CLASS(CameraMoveTo)
REGISTER_CLASS(CameraShake)

void CameraMoveTo::PlayImp(Engine::Action onComplete) {
    if (wait) return MoveCamera(time, std::move(onComplete));
    MoveCamera(time, {});
    onComplete();
}

void CameraMoveTo::MoveCamera(float seconds, Engine::Action onComplete) const {
    MapCamera* camera = MapCamera::Main();
    if (!camera) return onComplete();
    camera->Move(worldPos, seconds, easeType, std::move(onComplete));
}

void CameraShake::PlayImp(Engine::Action onComplete) {
    Engine::Camera* camera = Engine::MainCamera();
    if (!camera) return onComplete();
    const Engine::Tween shake = Engine::ShakeCamera(camera, time, strength);
    if (!wait) return onComplete();
    shake.OnComplete(std::move(onComplete));
}
