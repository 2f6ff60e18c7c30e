#include "flow/uikit/FovFixer.h"

#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_ENUM(ADJUST_MODE)
REGISTER_CLASS(FovFixer)
REGISTER_CLASS(NotchFovAdjuster)
REGISTER_CLASS(NotchAdjuster)

namespace {

float HalfTangent(float degrees) {
    return std::tan(glm::radians(degrees) / 2);
}
float FromHalfTangent(float tangent) {
    return glm::degrees(2 * std::atan(tangent));
}

}  // namespace

Engine::Camera* FovFixer::Cam() const {
    return Get<Engine::Camera>();
}

float FovFixer::GetFovX(float aspectRatio, float fovY) {
    return FromHalfTangent(HalfTangent(fovY) * aspectRatio);
}

void FovFixer::OnStart() {
    if (!Cam()) {
        Engine::Log::Error("FovFixer in " + Name() + " needs a camera");
        return;
    }
    originalFovV = Cam()->FieldOfView();
    originalFovH = GetFovX(originalAspectRatio, originalFovV);
    Fit();
}

void FovFixer::OnUpdate() {
    if (Cam() && (Cam()->Aspect() != previousAspect || adjustMode != previousMode)) Fit();
}

void FovFixer::Fit() {
    const float aspect = Cam()->Aspect();
    previousAspect = aspect;
    previousMode = adjustMode;
    const bool keepsWidth = adjustMode == ADJUST_MODE::FIXED_W ||
                            (adjustMode == ADJUST_MODE::FIXED_MINIMUM && aspect < originalAspectRatio);
    SetFovY(keepsWidth ? FromHalfTangent(HalfTangent(originalFovH) / aspect) : originalFovV);
    onFovChanged();
}

void FovFixer::SetFovY(float fovY) {
    Engine::Camera* camera = Cam();
    camera->SetOrthographicSize(camera->OrthographicSize() / HalfTangent(camera->FieldOfView()) * HalfTangent(fovY));
    camera->SetFieldOfView(fovY);
}

void NotchFovAdjuster::OnCreate() {
    const PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    auto* fixer = Get<FovFixer>();
    if (!fixer || !blackboard->DeviceHasNotch()) return;
    fixer->originalAspectRatio /= (100 - 2 * blackboard->DeviceGetSafeNotchDisplayMaxPercentage()) / 100;
}

void NotchAdjuster::OnStart() {
    const auto* canvas = Host()->Parent() ? Host()->Parent()->GetInParents<Engine::Canvas>() : nullptr;
    if (!canvas) {
        Engine::Log::Error("NotchAdjuster - NOT CANVAS SCALER FOUND");
        return;
    }
    const PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    auto* panel = Get<Engine::Rect>();
    if (!panel || !blackboard->DeviceHasNotch()) return;
    const Engine::Vector2 screen = Engine::Screen::Size();
    offset = canvas->RootCanvas().ReferenceHeight() * screen.x / screen.y *
             (blackboard->DeviceGetSafeNotchDisplayMaxPercentage() / 100);
    panel->SetOffsetMin({offset, 0});
    panel->SetOffsetMax({-offset, 0});
}
