#include "content/effects/QP_CameraShake.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_CameraShake)

void QP_CameraShake::OnEnable() {
    static Engine::Tween running;
    running.Kill(true);  // back to its place first, or many blows would carry the camera away
    running = Engine::ShakePosition(Engine::FindByTag("GameCamera"), duration, {strength, strength, 0}, 25);
}
