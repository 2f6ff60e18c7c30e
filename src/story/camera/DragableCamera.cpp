/*
 * Turns finger drags into camera movement. The drag handlers only keep the list of fingers and the
 * ground point that each took hold of; OnUpdate does the moving, first Pinch for turn and zoom,
 * then Pan, whose result is also the speed that glides on after release. Pan has to come second
 * because it measures through the camera that Pinch has just changed. When the camera is limited,
 * the references are shifted or taken anew, so that the next Pan doesn't pull against the
 * correction.
 */
#include "story/camera/DragableCamera.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/Collider.h"
#include "story/camera/CameraLimits.h"

REGISTER_CLASS(DragableCamera)
REGISTER_CLASS(DragableCamera::Movement, .As("DragableCamera+Movement"))
REGISTER_ENUM(DragableCamera::Movement::MovementDir, .As("DragableCamera+Movement+MovementDir"))

namespace {

constexpr float TicksPerSecond = 60;
constexpr float SpeedKeptAtLimit = 0.85f;
// A glide that only loses a share of itself would never quite reach zero, so it is cut off below
// this.
constexpr float RestingSpeed = 1e-4f;
// Fingers that are closer on the map than this have no ratio of spans to speak of.
constexpr float SmallestSpan = 0.01f;

// What is left in this frame of something that keeps this share in each sixtieth of a second.
float KeptInFrame(float share) {
    return 1 - Engine::Time::Approach(1 - share);
}

const Engine::Input::Touch* FindTouch(int id) {
    const auto& touches = Engine::Input::Touches();
    const auto found = std::ranges::find(touches, id, &Engine::Input::Touch::fingerId);
    return found != touches.end() ? &*found : nullptr;
}

}  // namespace

DragableCamera::TouchInfo& DragableCamera::TouchesArray::operator[](int id) {
    // Ids from -9 to 9 find their place by absolute value. For others the spare record is blanked
    // at each access, so it reads as a finger that hasn't moved.
    const std::size_t place = std::abs(id);
    if (place < touchesColls.size()) return touchesColls[place];
    untracked = {};
    return untracked;
}

void DragableCamera::OnStart() {
    if (!cam) cam = Engine::MainCamera();
    if (!cameraLimits) return;
    cameraLimits->onMovementLimited.Add(this, &DragableCamera::RemapTouchesDisp);
    cameraLimits->onHClamped.Add(this, &DragableCamera::RemapTouches);
}

void DragableCamera::OnDisable() {
    touchesIds.clear();
    speed = Engine::Zero;  // or the glide would go on after a cut-scene
}

void DragableCamera::OnBeginDrag(const Engine::Pointer& pointer) {
    // A second begin for a listed id empties the whole list, other fingers included, so no id
    // stands in it twice.
    if (std::ranges::count(touchesIds, pointer->id)) touchesIds.clear();
    touchesIds.push_back(pointer->id);
    touchesColls[pointer->id] = {GetTouchColl(pointer->id), false};
}

void DragableCamera::OnDrag(const Engine::Pointer& pointer) {
    touchesColls[pointer->id].moved = true;
}

void DragableCamera::OnEndDrag(const Engine::Pointer& pointer) {
    std::erase(touchesIds, pointer->id);
    // If the first finger left, the next one now leads the pan; a fresh reference lets it start
    // without a jump.
    RemapTouches();
}

void DragableCamera::RemapTouchesDisp(Engine::Vector3 disp) {
    speed *= KeptInFrame(SpeedKeptAtLimit);
    for (const int id : touchesIds) touchesColls[id].reference += disp;
}

void DragableCamera::RemapTouches() {
    for (const int id : touchesIds) touchesColls[id].reference = GetTouchColl(id);
}

Engine::Input::Touch DragableCamera::GetTouchByID(int id) {
    if (const auto* touch = FindTouch(id)) return *touch;
    const auto& touches = Engine::Input::Touches();
    // With no touches at all the pointer's position is used, under the id that was asked for.
    return touches.empty() ? Engine::Input::Touch{id, Engine::Input::PointerPosition()} : touches.front();
}

Engine::Vector3 DragableCamera::GetTouchColl(int id) const {
    if (!cam) return Engine::Zero;
    const Engine::Ray ray = cam->ScreenRay(GetTouchByID(id).position);
    const auto* ground = Get<Engine::Collider>();
    Engine::RayHit hit;
    return ground && ground->Raycast(ray, hit) ? hit.point : ray.origin;
}

Engine::Vector3 DragableCamera::GetNormal() const {
    return movement.direction == Movement::MovementDir::CustomNormal ? movement.normal : cam->Host()->Forward();
}

Engine::Vector3 DragableCamera::ProjectPoint(Engine::Vector3 pRef, Engine::Vector3 p) const {
    const Engine::Vector3 eye = cam->Host()->Position();
    // The ray runs from the camera through p, so the result covers p in the picture but lies on
    // the plane through pRef.
    const Engine::Ray ray{eye, Engine::Normalised(p - eye)};
    float along = 0;
    Engine::Plane::Through(GetNormal(), pRef).Raycast(ray, along);
    return ray.At(along);
}

void DragableCamera::OnUpdate() {
    const float ticks = Engine::Time::Delta() * TicksPerSecond;
    // Pan's offset is divided by ticks below, so a frame without time has to end here.
    if (!cam || ticks == 0) return;
    speed *= KeptInFrame(drag);
    if (Engine::Input::Touches().size() < touchesIds.size()) {
        // Nobody tells the end of a drag whose object has gone, and its finger must not hold the camera for ever.
        std::erase_if(touchesIds, [](int id) { return !FindTouch(id); });
        // The moved flags are not cleared on this way out, so the next update still acts on them.
        return;
    }

    if (IsDragging()) {
        // An offset of 0.3 in a frame of two ticks gives a speed of 0.15; the Translate below
        // multiplies by ticks again and moves exactly 0.3.
        speed = Pan(Pinch()) / ticks;
    } else if (Engine::Length(speed) < RestingSpeed) {
        speed = Engine::Zero;
    }
    if (speed != Engine::Zero) cam->Host()->Translate(speed * ticks, true);
    for (TouchInfo& touch : touchesColls) touch.moved = false;
}

bool DragableCamera::Pinch() {
    if (touchesIds.size() < 2) return false;
    const TouchInfo first = touchesColls[touchesIds[0]];
    const TouchInfo second = touchesColls[touchesIds[1]];
    if (!first.moved && !second.moved) return false;

    const auto onPlane = [&](Engine::Vector3 point) { return ProjectPoint(first.reference, point); };
    const Engine::Vector3 oldSpan = onPlane(second.reference) - first.reference;
    // Both spans are measured on the plane through the first finger's reference, so uneven ground
    // doesn't pass for a zoom.
    const Engine::Vector3 newSpan = onPlane(GetTouchColl(touchesIds[1])) - onPlane(GetTouchColl(touchesIds[0]));
    if (Engine::Length(oldSpan) < SmallestSpan || Engine::Length(newSpan) < SmallestSpan) return false;

    Engine::SceneObject* eye = cam->Host();
    const Engine::Vector3 normal = GetNormal();
    // The angle runs from the new span to the old one: the camera turns against the fingers, and
    // the map seems to turn with them.
    if (allowRotation) eye->RotateAround(eye->Position(), normal, Engine::SignedAngle(newSpan, oldSpan, normal));

    const float ratio = Engine::Length(oldSpan) / Engine::Length(newSpan);
    if (ratio == 1) return false;
    if (cam->IsOrthographic()) {
        cam->SetOrthographicSize(cam->OrthographicSize() * ratio);
    } else {
        // Fingers spread from 4 to 8 units give a ratio of 0.5; from a height of 10 the camera
        // goes 5 forward, which halves the height if it looks straight at the plane.
        const float height = Engine::Plane::Through(normal, first.reference).DistanceTo(eye->Position());
        eye->Translate(eye->Forward() * (height - ratio * height), true);
    }
    return true;
}

// What brings the point that the first finger holds back under it.
Engine::Vector3 DragableCamera::Pan(bool hasZoomed) {
    const TouchInfo first = touchesColls[touchesIds.front()];
    // A resting finger gives zero, which also ends an earlier glide. After a zoom the offset is
    // needed even so, because the point has slid away from under the finger.
    if (!first.moved && !hasZoomed) return Engine::Zero;
    return first.reference - ProjectPoint(first.reference, GetTouchColl(touchesIds.front()));
}
