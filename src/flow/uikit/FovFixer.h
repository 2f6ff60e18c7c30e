#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class Rect;
}  // namespace Engine

BOOST_DEFINE_ENUM_CLASS(ADJUST_MODE, FIXED_W, FIXED_H, FIXED_MINIMUM)

// Keeps the frame for which a scene was made in its camera's view, whatever the window's shape.
class FovFixer : public Engine::Component {
public:
    Engine::Event<> onFovChanged;  // after every fit
    float originalAspectRatio = 4.0f / 3;
    ADJUST_MODE adjustMode = ADJUST_MODE::FIXED_MINIMUM;  // width, height, or whichever shows the whole frame

    // Of the frame, in degrees.
    float OriginalFovH() const { return originalFovH; }
    float OriginalFovV() const { return originalFovV; }
    Engine::Camera* Cam() const;

    static float GetFovX(float aspectRatio, float fovY);
    virtual void Fit();
    void SetFovY(float fovY);

    void OnStart() override;
    void OnUpdate() override;

private:
    float originalFovH = 0;
    float originalFovV = 0;
    float previousAspect = 0;
    ADJUST_MODE previousMode = ADJUST_MODE::FIXED_MINIMUM;

    BOOST_DESCRIBE_CLASS(FovFixer, (Engine::Component), (originalAspectRatio, adjustMode), (), ())
};

// Widens the frame by what a notch hides.
class NotchFovAdjuster : public Engine::Component {
public:
    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(NotchFovAdjuster, (Engine::Component), (), (), ())
};

// Keeps a panel clear of the notch on its left and right.
class NotchAdjuster : public Engine::Component {
public:
    void OnStart() override;

private:
    float offset = 50;

    BOOST_DESCRIBE_CLASS(NotchAdjuster, (Engine::Component), (), (), (offset))
};
