/*
 * Lets a drag either be handed on to another component or move the picture itself. UIDragPasser
 * sends the steps of a drag to its handler. UIDraggableImage takes hold of one finger in
 * OnPointerDown, and the later steps compare their pointer's id with trackedInputId, so a second
 * finger changes nothing until the first is let go.
 */
#include "flow/uikit/buttons/UIDrag.h"

#include "engine/drawing/Camera.h"
#include "engine/system/Log.h"
#include "engine/ui/Image.h"

REGISTER_CLASS(UIDragPasser)
REGISTER_CLASS(UIDraggableImage)

Engine::Ref<Engine::Camera> UIDraggableImage::defaultCamera;

namespace {

template <class Handler>
void PassOn(Engine::Component* to, const Engine::Pointer& pointer, const char* interfaceName) {
    if (!to) return;
    // The handler may be of any component type, so whether it takes this step of the drag is found
    // out at run time.
    if (auto* handler = dynamic_cast<Handler*>(to)) {
        handler->Handle(pointer);
    } else {
        Engine::Log::Error(std::string("Handler does not implements interface ") + interfaceName);
    }
}

}  // namespace

void UIDragPasser::OnBeginDrag(const Engine::Pointer& pointer) {
    PassOn<Engine::BeginDragHandler>(handler, pointer, "IBeginDragHandler");
}

void UIDragPasser::OnDrag(const Engine::Pointer& pointer) {
    PassOn<Engine::DragHandler>(handler, pointer, "IDragHandler");
}

void UIDragPasser::OnEndDrag(const Engine::Pointer& pointer) {
    PassOn<Engine::EndDragHandler>(handler, pointer, "IEndDragHandler");
}

Engine::Image* UIDraggableImage::Image() const {
    return Get<Engine::Image>();
}

void UIDraggableImage::OnStart() {
    if (!uiCamera) uiCamera = defaultCamera;
    if (alphaHitTestMinimumThreshold > 0 && Image()) Image()->SetOpacityThreshold(alphaHitTestMinimumThreshold);
}

void UIDraggableImage::OnPointerDown(const Engine::Pointer& pointer) {
    if (trackedInputId) return;
    trackedInputId = pointer->id;
    if (simulateClickAsDragAndDrop) OnImageDragBegin(this, pointer);
}

void UIDraggableImage::OnPointerUp(const Engine::Pointer& pointer) {
    // A release during a drag is left to OnEndDrag: with the id reset here, that one would return
    // early and not raise its event.
    if (trackedInputId != pointer->id || pointer->dragging) return;
    if (simulateClickAsDragAndDrop) {
        OnEndDrag(pointer);
    } else {
        trackedInputId.reset();
    }
}

void UIDraggableImage::OnBeginDrag(const Engine::Pointer& pointer) {
    if (trackedInputId != pointer->id) return;
    if (!simulateClickAsDragAndDrop) OnImageDragBegin(this, pointer);
    // Keeps the picture from jumping under the finger: grabbed at x 130 while it stands at 100, it
    // goes to 170 when the finger is at 200.
    offsetToCenter = WorldPointOf(pointer) - Host()->Position();
    offsetToCenter.z = 0;
}

void UIDraggableImage::OnDrag(const Engine::Pointer& pointer) {
    if (trackedInputId != pointer->id) return;
    Engine::Vector3 position = WorldPointOf(pointer) - offsetToCenter;
    position.z = Host()->Position().z;
    Host()->SetPosition(position);
}

void UIDraggableImage::OnEndDrag(const Engine::Pointer& pointer) {
    if (trackedInputId != pointer->id) return;
    trackedInputId.reset();
    OnImageDragEnd(this, pointer);
}

Engine::Vector3 UIDraggableImage::WorldPointOf(const Engine::Pointer& pointer) const {
    // Without a camera the offset comes out as zero and OnDrag sets the position the picture
    // already has, so it stays put.
    return uiCamera ? uiCamera->ScreenToWorld(Engine::Vector3(pointer->position, 0)) : Host()->Position();
}
