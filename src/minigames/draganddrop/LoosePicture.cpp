#include "minigames/draganddrop/LoosePicture.h"

#include "engine/Time.h"
#include "engine/drawing/Particles.h"
#include "engine/tween/Tween.h"
#include "flow/uikit/buttons/UIDrag.h"

REGISTER_CLASS(LoosePicture, .Requires<UIDraggableImage>())

namespace {

constexpr float SailSeconds = 0.45f;
constexpr float LeanPerPixel = 0.12f;  // in degrees
constexpr float GreatestLean = 18;

Engine::Quaternion Turned(Engine::Quaternion rotation, float degrees) {
    return rotation * glm::angleAxis(glm::radians(degrees), Engine::Vector3(0, 0, 1));
}

}  // namespace

void LoosePicture::OnCreate() {
    auto* image = Get<UIDraggableImage>();
    image->OnImageDragBegin.Add(this, &LoosePicture::Lift);
    image->OnImageDragEnd.Add(this, &LoosePicture::LetGo);
}

void LoosePicture::Lift(UIDraggableImage*, const Engine::Pointer&) {
    isHeld = true;
    home = Host()->LocalPosition();
    homeRotation = Host()->LocalRotation();
    trailingX = home.x;
    Engine::ScaleTo(Host(), Host()->LocalScale() * lift, 0.18f).SetEase(Engine::Ease::OutBack);
    if (!bits) return;
    MoveBitsHere();
    bits->Play();
}

void LoosePicture::OnUpdate() {
    if (!isHeld) return;
    const float x = Host()->LocalPosition().x;
    trailingX += (x - trailingX) * Engine::Time::Approach(0.12f);
    const float lean = std::clamp((trailingX - x) * LeanPerPixel, -GreatestLean, GreatestLean);
    Host()->SetLocalRotation(Turned(homeRotation, lean));
    if (bits) MoveBitsHere();
}

void LoosePicture::LetGo(UIDraggableImage*, const Engine::Pointer& pointer) {
    isHeld = false;
    if (bits) bits->Stop();
    if (goal) {
        Engine::MoveWorld(Host(), goal->Position(), SailSeconds / 2);
        Engine::RotateTo(Host(), goal->Rotation(), SailSeconds / 2, true);
        return;
    }
    // On along the drag; after a tap, away from the middle of the heap.
    const Engine::Vector3 place = Host()->LocalPosition();
    const Engine::Vector2 way(pointer->dragging ? place - home : place);
    const Engine::Vector2 direction = glm::length(way) > 1 ? glm::normalize(way) : Engine::Vector2(0, 1);
    Engine::MoveBy(Host(), {direction * toss, 0}, SailSeconds);
    Engine::RotateTo(Host(), Turned(Host()->LocalRotation(), direction.x > 0 ? -25 : 25), SailSeconds);
}

void LoosePicture::MoveBitsHere() const {
    bits->Host()->SetPosition({Engine::Vector2(Host()->Position()), bits->Host()->Position().z});
}
