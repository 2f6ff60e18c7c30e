#pragma once

#include <array>
#include <vector>

#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
}
class CameraLimits;

// The ground of the map under the player's fingers. Each finger holds on to the point of the collider that it has
// grabbed, and the camera moves so that the point stays under it: one finger pans, two zoom and turn, and what is let
// go glides on. Disabled, it moves nothing.
class DragableCamera : public Engine::Component,
                       public Engine::BeginDragHandler,
                       public Engine::DragHandler,
                       public Engine::EndDragHandler {
public:
    // The plane in which the fingers move the map.
    struct Movement {
        enum class MovementDir { CameraForward, CustomNormal };
        BOOST_DESCRIBE_NESTED_ENUM(MovementDir, CameraForward, CustomNormal)

        MovementDir direction = MovementDir::CameraForward;
        Engine::Vector3 normal{0, 0, 0};  // toward the camera

        BOOST_DESCRIBE_CLASS(Movement, (), (direction, normal), (), ())
    };

    static constexpr const char* Tag = "DragableCamera";  // of its object

    Engine::Ref<Engine::Camera> cam;  // none: the main camera
    Engine::Ref<CameraLimits> cameraLimits;
    float drag = 0.95f;  // what is left of a glide after a sixtieth of a second
    bool allowRotation = true;
    Movement movement;
    Engine::Vector3 speed{0, 0, 0};  // units in a sixtieth of a second

    bool IsDragging() const { return !touchesIds.empty(); }

    // The camera was pushed back, or raised or lowered: the fingers hold what is under them now.
    void RemapTouchesDisp(Engine::Vector3 disp);
    void RemapTouches();

    // The point of the ground under a finger. The first finger stands in for one that isn't there.
    Engine::Vector3 GetTouchColl(int id) const;
    static Engine::Input::Touch GetTouchByID(int id);
    Engine::Vector3 GetNormal() const;
    // Where the camera sees a point on the plane of movement through another.
    Engine::Vector3 ProjectPoint(Engine::Vector3 pRef, Engine::Vector3 p) const;

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;

private:
    // A finger on the map.
    struct TouchInfo {
        Engine::Vector3 reference{0, 0, 0};  // what the finger holds
        bool moved = false;                  // since the last frame
    };
    // A record for each of ten fingers; what is written for any other is forgotten.
    class TouchesArray {
    public:
        TouchInfo& operator[](int id);
        auto begin() { return touchesColls.begin(); }
        auto end() { return touchesColls.end(); }

    private:
        std::array<TouchInfo, 10> touchesColls;
        TouchInfo untracked;
    };

    bool Pinch();  // whether it zoomed
    Engine::Vector3 Pan(bool hasZoomed);

    std::vector<int> touchesIds;  // in order of arrival
    TouchesArray touchesColls;

    BOOST_DESCRIBE_CLASS(DragableCamera, (Engine::Component), (cam, cameraLimits, drag, allowRotation, movement), (),
                         ())
};
