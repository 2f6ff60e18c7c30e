#include "content/effects/QP_CameraShake.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

REGISTER_CLASS(QP_CameraShake)

void QP_CameraShake::OnEnable() {
    Engine::SceneObject* camera = Engine::FindByTag("GameCamera");
    Engine::KillAll(camera, true);  // back to its place first, or many blows would carry the camera away
    Engine::ShakePosition(camera, duration, {strength, strength, 0}, 25);
}
