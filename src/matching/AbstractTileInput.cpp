/*
 * Ties the board's input to the gesture recognizer and to two locks. While the component is
 * enabled, the recognizer's drags and taps go to the handlers that a subclass supplies. The input
 * lock switches the whole host object on and off through FollowLock, whereas the drag lock is only
 * counted here.
 */
#include "matching/AbstractTileInput.h"

#include "board/level/Match3BoardGameLogic.h"
#include "engine/drawing/Layers.h"
#include "services/CorvidGestureRecognizer.h"

namespace Gemvale::Core::Input {

REGISTER_CLASS(AbstractTileInput)

AbstractTileInput::AbstractTileInput() {
    inputLock.OnLocked.Add(this, &AbstractTileInput::FollowLock);
    inputLock.OnUnlocked.Add(this, &AbstractTileInput::FollowLock);
}

void AbstractTileInput::OnEnable() {
    // The recognizer stays when scenes change, and the one that this scene has brought then goes.
    if (corvidGestureRecognizer.WasSet() && (!corvidGestureRecognizer || corvidGestureRecognizer->Host()->IsDoomed())) {
        corvidGestureRecognizer = ::CorvidGestureRecognizer::Instance();
    }
    if (!corvidGestureRecognizer) return;
    corvidGestureRecognizer->onDrag.Add(this, &AbstractTileInput::OnDragGesture);
    corvidGestureRecognizer->onTap.Add(this, &AbstractTileInput::OnTapGesture);
}

void AbstractTileInput::OnStart() {
    boardGameLogic = Match3BoardGameLogic::Instance();
}

void AbstractTileInput::OnDisable() {
    if (!corvidGestureRecognizer) return;
    corvidGestureRecognizer->onDrag.Remove(this, &AbstractTileInput::OnDragGesture);
    corvidGestureRecognizer->onTap.Remove(this, &AbstractTileInput::OnTapGesture);
}

void AbstractTileInput::OnDestroy() {
    Singleton::OnDestroy();
    // The recognizer can outlive this object, so it must not keep handlers that point here.
    OnDisable();
}

Match3Engine::LockHold AbstractTileInput::Hold() {
    // With no instance the caller gets an empty hold that locks nothing, so it needn't ask first
    // whether there is a board input.
    return IsInstanceValid() ? Match3Engine::LockHold(Instance()->inputLock) : Match3Engine::LockHold();
}

Match3Engine::LockHold AbstractTileInput::HoldDrag() {
    return IsInstanceValid() ? Match3Engine::LockHold(Instance()->dragLock) : Match3Engine::LockHold();
}

// Serves both events of the lock and reads the state from the lock itself. Listeners are told
// before the object is switched, and only when the state differs: a second lock on top of the
// first raises nothing.
void AbstractTileInput::FollowLock(Match3Engine::LockCounter* lock) {
    const bool isOn = lock->IsUnlocked();
    if (Host()->ActiveInHierarchy() != isOn) OnInputStateChanged(isOn);
    Host()->SetActive(isOn);
}

bool AbstractTileInput::IsEnabled() const {
    return ActiveAndEnabled();
}

void AbstractTileInput::SetInputCollisionLayers(int layerMask, bool enable) {
    AbstractTileInput* input = layerMask == Engine::LayerIndex("BoardTile") ? Instance() : nullptr;
    if (!input) return;
    if (enable) {
        input->ActivateDrag();
    } else {
        input->DeactivateDrag();
    }
}

void AbstractTileInput::RaiseOnTapGestureRecognized(const Engine::Pointer& data) {
    OnTapGestureRecognized(data);
}
void AbstractTileInput::RaiseOnGestureRecognized(AbstractTileInput* tileInput) {
    OnGestureRecognized(tileInput);
}

}  // namespace Gemvale::Core::Input
