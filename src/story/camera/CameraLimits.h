#pragma once

#include <array>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"
#include "services/device/OrientationListener.h"

namespace Engine {
class Camera;
}

// Keeps a camera's view on the map, and the camera between two heights. The map is the x-y plane of this object, whose
// z points from the camera's side into it.
class CameraLimits : public Engine::Component {
public:
    struct Limits {
        float top = 0;
        float bottom = 0;
        float left = 0;
        float right = 0;
        float maxH = 0;  // above the map; of an orthographic camera, its size
        float minH = 0;

        float Width() const { return right - left; }
        float Height() const { return top - bottom; }

        BOOST_DESCRIBE_CLASS(Limits, (), (top, bottom, left, right, maxH, minH), (), ())
    };
    // In which direction the view never grows beyond the limits.
    enum class FitType { FitWidth, FitHeight, FitMin };
    BOOST_DESCRIBE_NESTED_ENUM(FitType, FitWidth, FitHeight, FitMin)

    Limits limits;
    Engine::Event<Engine::Vector3> onMovementLimited;  // by how much the camera was pushed back
    Engine::Event<> onHClamped;
    Engine::Ref<Engine::Camera> cam;
    FitType fit = FitType::FitWidth;
    // A tilted camera sees a trapezoid: only as much as its near edge is wide has to stay inside.
    bool innerLimmit = false;

    // Where the view's corners meet the map: bottom left, bottom right, top left, top right.
    std::array<Engine::Vector3, 4> GetFrustumIntersection(bool innerLimit) const;
    std::array<Engine::Vector3, 4> GetFrustumIntersection() const { return GetFrustumIntersection(innerLimmit); }
    // The rectangle that the camera sees.
    Limits GetCameraLimits() const;
    // The lowest and the greatest height that are allowed in this window.
    Engine::Vector2 ClampedH() const;
    // Whether it had to change anything.
    bool ClampH();
    // Brings the camera back inside; done late in every frame.
    void Correct();

    // Half the view's extent in the direction that has to fit.
    float GetCameraOrthographicSizeW(const Engine::Camera* camera) const;
    void SetCameraOrthographicSizeW(Engine::Camera* camera, float size) const;

    void OnOrientationChanged(ScreenOrientation) { ClampH(); }
    void OnStart() override;
    void OnLateUpdate() override { Correct(); }

private:
    Engine::Plane MapPlane() const;  // faces the camera
    float CameraH() const;
    float FittedAspect() const;

    BOOST_DESCRIBE_CLASS(CameraLimits, (Engine::Component), (limits, cam, fit, innerLimmit), (), ())
};

// Lets the player see more of the map from chapter to chapter.
class ChapterCameraLimits : public Engine::Component {
public:
    // How far the camera may go from this chapter on.
    struct ChapterCameraSetup {
        int fromChapter = 0;
        CameraLimits::Limits limits;

        BOOST_DESCRIBE_CLASS(ChapterCameraSetup, (), (fromChapter, limits), (), ())
    };

    std::vector<ChapterCameraSetup> setups;

    // Hands the saved chapter's limits to the CameraLimits beside it.
    void Apply();

    void OnCreate() override;
    void OnStart() override { Apply(); }

    BOOST_DESCRIBE_CLASS(ChapterCameraLimits, (Engine::Component), (setups), (), ())
};
