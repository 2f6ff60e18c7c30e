#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class Rect;
}  // namespace Engine

// A frame around something on the screen that the player is to touch. It follows its target, wherever that moves, and
// hands presses and drags on to it.
class DialogManagerSelector : public Engine::Component,
                              public Engine::PointerDownHandler,
                              public Engine::PointerUpHandler,
                              public Engine::BeginDragHandler,
                              public Engine::DragHandler,
                              public Engine::EndDragHandler {
public:
    Engine::Event<const Engine::Pointer&> onClick;  // a release without a drag
    Engine::Event<const Engine::Pointer&> onBeginDrag;
    Engine::Event<> OnSelectorAdjusted;  // after each fit

    bool recursiveBounds = true;  // whether what stands below the target counts as part of it
    Engine::Ref<Engine::SceneObject> tutorialArrow;

    // Shown only while it has one.
    Engine::SceneObject* Target() const { return target; }
    void SetTarget(Engine::SceneObject* value);
    Engine::Rect* SelectableZone() const;
    // The camera that shows an object; of several, the last that has the middle of these bounds in view.
    static Engine::Camera* FindCamera(const Engine::SceneObject* object, const Engine::Bounds& bounds);

    void OnStart() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;
    void OnEndDrag(const Engine::Pointer& pointer) override;

private:
    void Fit();

    Engine::Ref<Engine::Camera> cam;  // draws the frame
    Engine::Ref<Engine::SceneObject> target;
    bool ignoreClicks = false;
    bool dragDone = false;                            // since the last press
    Engine::Ref<Engine::SceneObject> dragablecamera;  // the map's: it moves also when a drag begins on the frame
    Engine::Pointer cameraDrag;                       // the one that it follows

    BOOST_DESCRIBE_CLASS(DialogManagerSelector, (Engine::Component), (recursiveBounds, tutorialArrow), (),
                         (target, ignoreClicks))
};
