#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class Image;
}  // namespace Engine

// Hands the drags of its object on to another component: dragging on a piece of furniture moves the map.
class UIDragPasser : public Engine::Component,
                     public Engine::BeginDragHandler,
                     public Engine::DragHandler,
                     public Engine::EndDragHandler {
public:
    Engine::Ref<Engine::Component> handler;

    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;

    BOOST_DESCRIBE_CLASS(UIDragPasser, (Engine::Component), (handler), (), ())
};

// A picture that follows one finger.
class UIDraggableImage : public Engine::Component,
                         public Engine::BeginDragHandler,
                         public Engine::DragHandler,
                         public Engine::EndDragHandler,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler {
public:
    // Of pictures without a camera of their own; set by the map.
    static Engine::Ref<Engine::Camera> defaultCamera;

    Engine::Event<UIDraggableImage*, const Engine::Pointer&> OnImageDragBegin;
    Engine::Event<UIDraggableImage*, const Engine::Pointer&> OnImageDragEnd;

    Engine::Image* Image() const;

    void OnStart() override;
    void OnDisable() override { trackedInputId.reset(); }
    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;

private:
    Engine::Vector3 WorldPointOf(const Engine::Pointer& pointer) const;

    float alphaHitTestMinimumThreshold = 0.8f;  // clearer parts don't catch the finger; 0 leaves it to the picture
    bool simulateClickAsDragAndDrop = true;     // a press alone picks it up, and a release without a move drops it
    Engine::Ref<Engine::Camera> uiCamera;
    Engine::Vector3 offsetToCenter{0, 0, 0};
    std::optional<int> trackedInputId;

    BOOST_DESCRIBE_CLASS(UIDraggableImage, (Engine::Component), (), (),
                         (alphaHitTestMinimumThreshold, simulateClickAsDragAndDrop, uiCamera))
};
