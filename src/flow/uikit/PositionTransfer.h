#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class LayoutGroup;
}  // namespace Engine

// Keeps something that one camera shows over a place that another one shows: a speech bubble over a head, a hand over a
// tile. The place is where it was made; it moves with the parent of that moment.
class PositionTransfer : public Engine::Component {
public:
    Engine::Ref<Engine::Camera> sourceCamera;  // shows the place; the main camera without it
    Engine::Ref<Engine::Camera> targetCamera;  // shows the element; the interface's without it
    bool clampInsideViewport = false;
    // Fractions of the target camera's view.
    float minX = 0;
    float maxX = 1;
    float minY = 0;
    float maxY = 1;
    float footer = 0;  // what also stays free below, in the canvas's measure, since buttons are as high in any window
    bool transferRotation = false;
    Engine::Ref<Engine::SceneObject> pivot;

    // Whether it is held inside its limits, away from its place.
    bool Clamped() const { return clamped; }
    void Init();

    void OnCreate() override { Init(); }
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Clamp();

    Engine::Ref<Engine::LayoutGroup> layoutGroup;
    bool clamped = false;
    bool initialized = false;

    BOOST_DESCRIBE_CLASS(PositionTransfer, (Engine::Component),
                         (sourceCamera, targetCamera, clampInsideViewport, minX, maxX, minY, maxY, footer,
                          transferRotation),
                         (), ())
};
