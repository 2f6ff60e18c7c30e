#include "flow/dialogs/DialogManagerSelector.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "services/GameObjectExtensions2.h"

// After everything that its target may follow.
REGISTER_CLASS(DialogManagerSelector, .Order(100))

void DialogManagerSelector::SetTarget(Engine::SceneObject* value) {
    target = value;
    Host()->SetActive(value != nullptr);
}

Engine::Rect* DialogManagerSelector::SelectableZone() const {
    return Get<Engine::Rect>();
}

void DialogManagerSelector::OnStart() {
    if (const auto* canvas = GetInParents<Engine::Canvas>()) cam = canvas->RootCanvas().Camera();
    dragablecamera = Engine::FindByTag("DragableCamera");
}

void DialogManagerSelector::OnLateUpdate() {
    if (target) return Fit();
    if (target.WasSet()) SetTarget(nullptr);  // it was destroyed
}

Engine::Camera* DialogManagerSelector::FindCamera(const Engine::SceneObject* object, const Engine::Bounds& bounds) {
    static std::vector<Engine::Camera*> cameras;  // kept, since this is asked in every frame
    Engine::ListCameras(cameras);
    Engine::Camera* found = nullptr;
    for (Engine::Camera* camera : cameras) {
        if (!camera->Sees(object->Layer())) continue;
        const Engine::Vector3 place = camera->WorldToViewport(bounds.centre);
        const bool isInView = place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
        if (!found || isInView) found = camera;
    }
    return found;
}

void DialogManagerSelector::Fit() {
    const Engine::Bounds bounds = GameObjectExtensions2::GetBounds(target, recursiveBounds);
    const Engine::Camera* source = FindCamera(target, bounds);
    if (!source || !cam) return;

    std::optional<Engine::Bounds> seen;
    for (int corner = 0; corner < 8; corner++) {
        const Engine::Vector3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
        const Engine::Vector3 point = cam->ViewportToWorld(source->WorldToViewport(bounds.centre + bounds.size * side));
        if (seen) {
            seen->Include({point, Engine::Zero});
        } else {
            seen = Engine::Bounds{point, Engine::Zero};
        }
    }
    const Engine::Vector3 scale = Host()->Scale();
    SelectableZone()->SetSize({seen->size.x / scale.x, seen->size.y / scale.y});
    Host()->SetPosition({seen->Min().x, seen->Min().y, Host()->Position().z});
    OnSelectorAdjusted();
}

void DialogManagerSelector::OnPointerDown(const Engine::Pointer& pointer) {
    dragDone = false;
    Engine::Deliver<Engine::PointerDownHandler>(target, pointer);
}

void DialogManagerSelector::OnPointerUp(const Engine::Pointer& pointer) {
    if (!ignoreClicks && !dragDone) onClick(pointer);
}

void DialogManagerSelector::OnBeginDrag(const Engine::Pointer& pointer) {
    dragDone = true;
    if (Engine::Deliver<Engine::BeginDragHandler>(dragablecamera, pointer)) cameraDrag = pointer;
    onBeginDrag(pointer);
    Engine::Deliver<Engine::BeginDragHandler>(target, pointer);
}

void DialogManagerSelector::OnDrag(const Engine::Pointer& pointer) {
    Engine::Deliver<Engine::DragHandler>(dragablecamera, pointer);
    Engine::Deliver<Engine::DragHandler>(target, pointer);
}

void DialogManagerSelector::OnEndDrag(const Engine::Pointer& pointer) {
    Engine::Deliver<Engine::EndDragHandler>(dragablecamera, pointer);
    cameraDrag = nullptr;
}

void DialogManagerSelector::OnDisable() {
    if (cameraDrag) OnEndDrag(Engine::Pointer(cameraDrag));
}
