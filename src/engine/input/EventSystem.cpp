#include "engine/input/EventSystem.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER_CLASS(EventSystem)

namespace {

struct Candidate {
    SceneObject* object = nullptr;
    float cameraDepth = 0;
    DrawPlace place;

    // By the rule of drawing.
    bool IsBehind(const Candidate& other) const {
        if (cameraDepth != other.cameraDepth) return cameraDepth < other.cameraDepth;
        if (place.sortingLayer != other.place.sortingLayer) return place.sortingLayer < other.place.sortingLayer;
        if (place.order != other.place.order) return place.order < other.place.order;
        return place.distance > other.place.distance;
    }
};

std::vector<Camera*> CamerasAt(Vector2 screen) {
    std::vector<Camera*> cameras = AllCameras();
    std::erase_if(cameras, [&](const Camera* camera) {
        return !camera->Enabled() || camera->TargetTexture() || !camera->PixelRectangle().Contains(screen);
    });
    return cameras;
}

bool IsHit(const Graphic& graphic, const Ray& ray) {
    const SceneObject* host = graphic.Host();
    const Vector3 origin = host->PointToLocal(ray.origin);
    const Vector3 direction = host->VectorToLocal(ray.direction);
    if (direction.z == 0) return false;
    const float along = -origin.z / direction.z;
    return along >= 0 && graphic.IsHit(Vector2(origin + direction * along));
}

// The frontmost collider that a ray meets.
Collider* ColliderAt(const Camera& camera, Vector2 screen, float& distance) {
    const Ray ray = camera.ScreenRay(screen);
    Collider* found = nullptr;
    RayHit nearest;
    for (Collider* collider : Collider::AllEnabled()) {
        RayHit hit;
        if (!camera.Sees(collider->Host()->Layer()) || !collider->Raycast(ray, hit)) continue;
        if (found && hit.distance >= nearest.distance) continue;
        found = collider;
        nearest = hit;
    }
    if (found) distance = camera.DistanceTo(nearest.point);
    return found;
}

}  // namespace

EventSystem* EventSystem::Current() {
    for (EventSystem* system : FindAll<EventSystem>()) {
        if (system->ActiveAndEnabled()) return system;
    }
    return nullptr;
}

SceneObject* EventSystem::TargetAt(Vector2 screen) {
    Candidate front;
    const auto consider = [&](const Candidate& candidate) {
        // Of equals the later one in the hierarchy is in front.
        if (!front.object || !candidate.IsBehind(front)) front = candidate;
    };
    const std::vector<Camera*> cameras = CamerasAt(screen);
    for (const Camera* camera : cameras) {
        float distance = 0;
        if (!camera->CollidersCatchPointer()) continue;
        if (Collider* collider = ColliderAt(*camera, screen, distance)) {
            Candidate candidate{collider->Host(), camera->Depth(), {}};
            candidate.place.sortingLayer = std::max(0, SortingLayerIndex("Default"));
            candidate.place.distance = distance;
            consider(candidate);
        }
    }
    for (Graphic* graphic : FindAll<Graphic>()) {
        if (!graphic->CatchesPointer() || !graphic->ActiveAndEnabled()) continue;
        for (const Camera* camera : cameras) {
            if (!graphic->IsSeenBy(*camera)) continue;
            const Candidate candidate{graphic->Host(), camera->Depth(), graphic->Place(*camera)};
            if (front.object && candidate.IsBehind(front)) continue;
            if (!IsHit(*graphic, camera->ScreenRay(screen))) continue;
            if (!CanvasGroup::CatchesPointerAt(graphic->Host())) continue;
            consider(candidate);
        }
    }
    return front.object;
}

EventSystem::Touch* EventSystem::Find(int finger) {
    for (Touch& touch : touches) {
        if (touch.pointer->id == finger) return &touch;
    }
    return nullptr;
}

void EventSystem::Advance(Touch& touch, Vector2 screen) {
    touch.pointer->position = screen;
    touch.pointer->delta = screen - touch.told;
    touch.told = screen;
}

EventSystem::Touch EventSystem::NewTouch(int finger, Vector2 screen) {
    Touch touch;
    touch.pointer = std::make_shared<PointerData>();
    touch.pointer->id = finger;
    touch.pointer->pressPosition = touch.pointer->position = touch.told = screen;
    return touch;
}

void EventSystem::Grab(int finger, Vector2 screen, Vector2 target) {
    if (Find(finger)) return;
    Touch touch = NewTouch(finger, screen);
    touch.pointer->dragging = true;
    touch.dragged = FindHandler<DragHandler>(TargetAt(target));
    touches.push_back(touch);
    Deliver<BeginDragHandler>(touch.dragged, touch.pointer);
}

void EventSystem::Press(int finger, Vector2 screen) {
    if (Find(finger)) return;
    Touch touch = NewTouch(finger, screen);
    SceneObject* target = TargetAt(screen);
    SceneObject* pressed = FindHandler<PointerDownHandler>(target);
    if (!pressed) pressed = FindHandler<PointerClickHandler>(target);
    if (!pressed) pressed = FindHandler<PointerUpHandler>(target);
    touch.pressed = pressed;
    touch.dragged = FindHandler<DragHandler>(target);

    auto cameras = CamerasAt(screen);
    std::stable_sort(cameras.begin(), cameras.end(), [](Camera* a, Camera* b) { return a->Depth() > b->Depth(); });
    for (const Camera* camera : cameras) {
        float distance = 0;
        const Collider* collider = ColliderAt(*camera, screen, distance);
        if (!collider) continue;
        touch.collider = collider->Host();
        break;
    }
    touches.push_back(touch);

    Deliver<PointerDownHandler>(touch.pressed, touch.pointer);
    for (auto* handler :
         touch.collider ? touch.collider->GetAll<ColliderPressHandler>() : std::vector<ColliderPressHandler*>{}) {
        handler->OnColliderPressed();
    }
}

void EventSystem::Move(int finger, Vector2 screen) {
    Touch* found = Find(finger);
    if (!found || found->told == screen) return;
    const Pointer pointer = found->pointer;
    pointer->position = screen;
    if (!pointer->dragging) {
        const float pixel = std::min(Screen::Width() / Screen::Reference.x, Screen::Height() / Screen::Reference.y);
        if (glm::distance(pointer->pressPosition, screen) <= dragThreshold * pixel) return;
        pointer->dragging = true;
        // The whole way since the press, so that a swipe's direction doesn't hang on its last pixel.
        Advance(*found, screen);
        const Ref<SceneObject> dragged = found->dragged;
        Deliver<BeginDragHandler>(dragged, pointer);
        Deliver<DragHandler>(dragged, pointer);
        return;
    }
    Advance(*found, screen);
    Deliver<DragHandler>(found->dragged, pointer);
}

void EventSystem::Release(int finger, Vector2 screen) {
    Move(finger, screen);
    Touch* found = Find(finger);
    if (!found) return;
    Advance(*found, screen);
    const Touch touch = *found;
    touches.erase(touches.begin() + (found - touches.data()));

    // Looked up first: what the release does to the screen must not decide the click.
    SceneObject* target = TargetAt(screen);
    const bool isClick = touch.pressed && FindHandler<PointerClickHandler>(target) == touch.pressed;
    Deliver<PointerUpHandler>(touch.pressed, touch.pointer);
    if (isClick) Deliver<PointerClickHandler>(touch.pressed, touch.pointer);
    if (touch.pointer->dragging) Deliver<EndDragHandler>(touch.dragged, touch.pointer);
    for (auto* handler :
         touch.collider ? touch.collider->GetAll<ColliderPressHandler>() : std::vector<ColliderPressHandler*>{}) {
        handler->OnColliderReleased();
    }
}

}  // namespace Engine
