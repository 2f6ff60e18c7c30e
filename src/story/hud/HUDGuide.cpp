#include "story/hud/HUDGuide.h"

#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/system/Log.h"
#include "flow/uikit/FovFixer.h"

// After the fixer has taken the measure of the original view.
REGISTER_CLASS(HUDGuide, .Order(10))

namespace {

// How much more of a plane is seen with this angle of view than with the original one.
float Widening(float fov, float originalFov) {
    return std::tan(glm::radians(fov) / 2) / std::tan(glm::radians(originalFov) / 2);
}

}  // namespace

void HUDGuide::OnStart() {
    if (!fovFixer) fovFixer = Get<FovFixer>();
    if (!fovFixer) return Engine::Log::Error("HudGuide in " + Name() + " needs a FovFixer");
    objectsOriginalPos.clear();
    for (const auto& object : std::exchange(objects, {})) AddObject(object);
    fovFixer->onFovChanged.Add(this, &HUDGuide::Fit);
    Fit();
}

void HUDGuide::AddObject(Engine::SceneObject* object) {
    if (!object) return;
    objects.emplace_back(object);
    objectsOriginalPos.push_back(Host()->PointToLocal(object->Position()));
}

void HUDGuide::Fit() {
    const Engine::Camera* camera = fovFixer ? fovFixer->Cam() : nullptr;
    if (!camera || objects.size() != objectsOriginalPos.size()) return;
    const float fovY = camera->FieldOfView();
    const Engine::Vector3 scale(Widening(FovFixer::GetFovX(camera->Aspect(), fovY), fovFixer->OriginalFovH()),
                                Widening(fovY, fovFixer->OriginalFovV()), 1);
    for (std::size_t i = 0; i < objects.size(); i++) {
        if (objects[i]) objects[i]->SetPosition(Host()->PointToWorld(objectsOriginalPos[i] * scale));
    }
}
