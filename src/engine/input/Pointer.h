#pragma once

#include <memory>

#include "engine/Math.h"
#include "engine/objects/Component.h"

namespace Engine {

// One touch from press to release. It is the same record in all its events; handlers may keep it, also beyond the
// release. Positions are screen pixels from the lower left corner.
struct PointerData {
    int id = 0;
    Vector2 pressPosition{0, 0};
    Vector2 position{0, 0};
    Vector2 delta{0, 0};  // since the last event
    bool dragging = false;
};
using Pointer = std::shared_ptr<PointerData>;

// What a component implements to hear of the pointer. Each event goes to all enabled handlers on the topmost target,
// else on the nearest object above it that has one.
struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void OnPointerDown(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnPointerDown(pointer); }
};
// Told to whatever was pressed, wherever the pointer is now.
struct PointerUpHandler {
    virtual ~PointerUpHandler() = default;
    virtual void OnPointerUp(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnPointerUp(pointer); }
};
// Told on release over the same target, also after a drag.
struct PointerClickHandler {
    virtual ~PointerClickHandler() = default;
    virtual void OnPointerClick(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnPointerClick(pointer); }
};
// Begin and end are only told to what handles the drag itself.
struct BeginDragHandler {
    virtual ~BeginDragHandler() = default;
    virtual void OnBeginDrag(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnBeginDrag(pointer); }
};
struct DragHandler {
    virtual ~DragHandler() = default;
    virtual void OnDrag(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnDrag(pointer); }
};
struct EndDragHandler {
    virtual ~EndDragHandler() = default;
    virtual void OnEndDrag(const Pointer& pointer) = 0;
    void Handle(const Pointer& pointer) { OnEndDrag(pointer); }
};

// For components next to a collider: told when a press begins on it and when that press ends, whatever interface lies
// above it.
struct ColliderPressHandler {
    virtual ~ColliderPressHandler() = default;
    virtual void OnColliderPressed() = 0;
    virtual void OnColliderReleased() = 0;
};

// Whether an enabled component of the object handles this: Handles<DragHandler>(object)
template <class Handler>
bool Handles(const SceneObject* object) {
    if (!object || !object->ActiveInHierarchy()) return false;
    for (Component* component : object->Components()) {
        if (component->Enabled() && dynamic_cast<Handler*>(component)) return true;
    }
    return false;
}

// The nearest object from here upward that handles it, or none.
template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
    while (object && !Handles<Handler>(object)) object = object->Parent();
    return object;
}

void DeliverTo(SceneObject* object, const Pointer& pointer, void (*deliver)(Component*, const Pointer&));

// Tells all enabled handlers on the object; also with made-up data. Gives whether there was one.
template <class Handler>
bool Deliver(SceneObject* object, const Pointer& pointer) {
    if (!Handles<Handler>(object)) return false;
    DeliverTo(object, pointer, [](Component* component, const Pointer& data) {
        if (auto* handler = dynamic_cast<Handler*>(component)) handler->Handle(data);
    });
    return true;
}

}  // namespace Engine
