/*
 * Tilts the camera for the time of drawing only. OnLateUpdate adds up the gyroscope's turns, saves
 * the untilted pose and rotates the camera; RestoreAfterDrawing puts the pose back at the end of
 * the frame. The flag isTilted links the two, so a frame without tilt restores nothing and an old
 * pose never overwrites a newer one.
 */
#include "story/camera/GyroCam.h"

#include "engine/Time.h"
#include "engine/debug/OptionPanel.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "story/camera/CameraLimits.h"

// After the limits and after all that follows the map: what they did later would be undone with the tilt.
REGISTER_CLASS(GyroCam, .Order(1000).Requires<Engine::Camera>())

class GyroCam::GyroCamCheatsContainer : public AbstractCheatsContainer {
public:
    explicit GyroCamCheatsContainer(GyroCam& camera) : GyroCamera(camera) {}

    // The Slope group holds the two values that ExtraPitch works with.
    std::vector<Engine::DebugOption> Options() override {
        using Option = Engine::DebugOption;
        return {Option::Member("GyroCam", "Sensibility", GyroCamera.sensibility),
                Option::Member("GyroCam", "MaxRotX", GyroCamera.maxX),
                Option::Member("GyroCam", "MaxRotY", GyroCamera.maxY),
                Option::Member("GyroCam Slope", "TStart", GyroCamera.tStartExtraCamLimits),
                Option::Member("GyroCam Slope", "MaxExtraRot", GyroCamera.rotXExtraCamLimits)};
    }
    void Update() override {}

private:
    // This camera owns the container and drops it in OnDestroy.
    GyroCam& GyroCamera;
};

void GyroCam::OnStart() {
    Engine::Input::EnableGyroscope();
    gyroCamCheatsContainer = std::make_unique<GyroCamCheatsContainer>(*this);
    Engine::OptionPanel::Add(gyroCamCheatsContainer.get());
    Engine::StartRoutine(this, RestoreAfterDrawing());
}

void GyroCam::OnLateUpdate() {
    // Turning on beyond a maximum is forgotten, so the view follows at once when the phone turns back.
    const Engine::Vector3 turn = Engine::Input::GyroscopeRate() * sensibility * Engine::Time::RealDelta() * 60.0f;
    // At 60 frames a second, a rate of 0.5 and a sensibility of 0.25 add 0.125 degrees in a frame.
    tilt = glm::clamp(tilt + Engine::Vector2(-turn.x, turn.y), {0, 0}, {maxX, maxY});
    const float pitch = tilt.x + ExtraPitch();
    if (pitch == 0 && tilt.y == 0) return;

    Engine::SceneObject* eye = Host();
    const Engine::Ray view{eye->Position(), eye->Forward()};
    float distance = 0;
    // The pivot is where the view meets the plane at height zero, so that point stays in the
    // middle of the picture.
    Engine::Plane::Through({0, 1, 0}, Engine::Zero).Raycast(view, distance);
    isTilted = true;
    // The pose has to be saved before the first rotation, or the tilt would be kept and grow with
    // each frame.
    cachedPosition = eye->LocalPosition();
    cachedRotation = eye->LocalRotation();
    eye->RotateAround(view.At(distance), -eye->Right(), pitch);
    eye->RotateAround(view.At(distance), eye->Up(), tilt.y);
}

float GyroCam::ExtraPitch() const {
    if (!cameraLimits || !cameraLimits->cam) return 0;
    const CameraLimits::Limits& range = cameraLimits->limits;
    // Either case would make a divisor below zero or negative.
    if (range.maxH <= range.minH || tStartExtraCamLimits >= 1) return 0;
    const float height = -cameraLimits->Host()->PointToLocal(cameraLimits->cam->Host()->Position()).z;
    const float nearness = 1 - (height - range.minH) / (range.maxH - range.minH);
    // With heights from 5 to 25, a height of 10 has a nearness of 0.75; a start of 0.5 and a
    // maximum of 7 then give 3.5 degrees.
    return rotXExtraCamLimits * std::max(0.0f, nearness - tStartExtraCamLimits) / (1 - tStartExtraCamLimits);
}

Engine::Routine GyroCam::RestoreAfterDrawing() {
    while (true) {
        co_await Engine::EndOfFrame();
        if (!std::exchange(isTilted, false)) continue;
        Host()->SetLocalPosition(cachedPosition);
        Host()->SetLocalRotation(cachedRotation);
    }
}
