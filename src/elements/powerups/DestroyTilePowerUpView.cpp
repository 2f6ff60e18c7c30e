/*
 * Shows the use of a power-up by growing a sprite over the tapped cell, and calls back when it has
 * grown.
 */
#include "elements/powerups/DestroyTilePowerUpView.h"

#include "elements/Match3BoardPiece.h"
#include "elements/powerups/AbstractTouchablePowerUp.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(DestroyTilePowerUpView)

void DestroyTilePowerUpView::OnCreate() {
    // Starts at nothing, so that the tween in UseAnimation has something to grow from.
    if (sprite) sprite->SetLocalScale(Engine::Zero);
}

void DestroyTilePowerUpView::Use(Engine::Action endCallback) {
    if (Host()->ActiveInHierarchy()) {
        Engine::StartRoutine(this, UseAnimation(std::move(endCallback)));
    } else {
        // No animation runs on an inactive host, but the callback must still come or the use would
        // never finish.
        endCallback();
    }
}

Engine::Routine DestroyTilePowerUpView::UseAnimation(Engine::Action endCallback) {
    const auto* powerUp = owner ? Engine::As<AbstractTouchablePowerUp>(owner) : nullptr;
    if (powerUp && powerUp->selectedBoardPiece) Host()->SetPosition(powerUp->selectedBoardPiece->Host()->Position());
    if (sprite) {
        // The callback comes from the tween's end after 0.3 seconds, not from this routine, which
        // is over a frame later.
        Engine::ScaleTo(sprite, 1, 0.3f).SetEase(Engine::Ease::InOutBounce).OnComplete(endCallback);
    } else {
        endCallback();
    }
    co_await Engine::NextFrame();
}

}  // namespace Gemvale::Core::BoardComponent
