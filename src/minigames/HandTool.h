#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"

namespace Engine {
class Camera;
class Collider;
}  // namespace Engine

// What is held like a tool: it hears of the whole of a touch.
struct GripHandler : Engine::PointerDownHandler,
                     Engine::PointerUpHandler,
                     Engine::BeginDragHandler,
                     Engine::DragHandler,
                     Engine::EndDragHandler {};

// Something that follows the finger sideways and leans into its movement, like the torch and the hose. It stands on the
// surface that is touched, and stays within that.
class HandTool : public Engine::Component, public GripHandler {
public:
    // Whether it is a tool's light or water: the map's ground reaches into the panel too.
    static bool Owns(const Engine::Collider* collider);

    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer&) override { trackedInputId.reset(); }
    void OnBeginDrag(const Engine::Pointer&) override {}
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;
    void OnStart() override;
    void OnLateUpdate() override;

protected:
    bool IsHeld() const { return trackedInputId.has_value(); }
    // One frame's step towards the pointer, and towards the lean of the drag.
    void UpdateHoseRotation(Engine::SceneObject* tool) const;
    void Lean(Engine::SceneObject* tool) const;

private:
    bool IsOther(const Engine::Pointer& pointer) const { return trackedInputId && trackedInputId != pointer->id; }
    float WorldX(float screenX) const;

    Engine::Ref<Engine::Camera> uiCamera;  // the map's without it
    std::optional<int> trackedInputId;
    float cachedPosX = 0;
    float angle = 0;

    BOOST_DESCRIBE_CLASS(HandTool, (Engine::Component), (), (), (uiCamera))
};

// On a button that lies over a tool's surface: a touch that begins here moves the game's tool all the same.
class HandToolGrip : public Engine::Component, public GripHandler {
public:
    void OnPointerDown(const Engine::Pointer& pointer) override { PassOn<Engine::PointerDownHandler>(pointer); }
    void OnPointerUp(const Engine::Pointer& pointer) override { PassOn<Engine::PointerUpHandler>(pointer); }
    void OnBeginDrag(const Engine::Pointer& pointer) override { PassOn<Engine::BeginDragHandler>(pointer); }
    void OnDrag(const Engine::Pointer& pointer) override { PassOn<Engine::DragHandler>(pointer); }
    void OnEndDrag(const Engine::Pointer& pointer) override { PassOn<Engine::EndDragHandler>(pointer); }

private:
    template <class Handler>
    void PassOn(const Engine::Pointer& pointer) const {
        Engine::Deliver<Handler>(Surface(), pointer);
    }
    Engine::SceneObject* Surface() const;

    BOOST_DESCRIBE_CLASS(HandToolGrip, (Engine::Component), (), (), ())
};
