#pragma once

#include <memory>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"
#include "services/AbstractCheatsContainer.h"

class CameraLimits;

// Turns the camera on its object a little around what it looks at when the phone is tilted, and toward the horizon when
// it is near the ground. Only the picture gets to see that: it is put on last and taken off again after drawing.
class GyroCam : public Engine::Component {
public:
    float sensibility = 0.25f;
    float maxX = 3;                          // degrees up
    float maxY = 3.5f;                       // and sideways
    Engine::Ref<CameraLimits> cameraLimits;  // for its range of heights; optional
    float tStartExtraCamLimits = 0;          // from which fraction of the way down the view rises
    float rotXExtraCamLimits = 7;            // and by how many degrees at the lowest

    void OnStart() override;
    void OnLateUpdate() override;
    void OnDestroy() override { gyroCamCheatsContainer.reset(); }

private:
    class GyroCamCheatsContainer;

    float ExtraPitch() const;
    Engine::Routine RestoreAfterDrawing();

    Engine::Vector2 tilt{0, 0};  // degrees, within the two maxima
    bool isTilted = false;
    Engine::Vector3 cachedPosition{0, 0, 0};
    Engine::Quaternion cachedRotation{1, 0, 0, 0};
    std::unique_ptr<AbstractCheatsContainer> gyroCamCheatsContainer;

    BOOST_DESCRIBE_CLASS(GyroCam, (Engine::Component),
                         (sensibility, maxX, maxY, cameraLimits, tStartExtraCamLimits, rotXExtraCamLimits), (), ())
};
