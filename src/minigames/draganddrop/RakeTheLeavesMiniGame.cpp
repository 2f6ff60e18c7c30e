/*
 * Plays a sound when a drag begins, and once all the leaves are gone gives the card a short punch
 * in scale.
 */
#include "minigames/draganddrop/RakeTheLeavesMiniGame.h"

#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(RakeTheLeavesMiniGame)

void RakeTheLeavesMiniGame::OnImageDragBegin(UIDraggableImage*) {
    SoundManager::Play(SoundEvents::DRAG_LEAVES);
}

void RakeTheLeavesMiniGame::OnAllImagesDragged(Engine::Action onDone) {
    // The end of the minigame hangs on this tween, as onDone runs when the punch completes.
    Engine::PunchScale(visitCard, {0.01f, 0.01f, 0}, 0.7f, 3, 1)
        .SetEase(Engine::Ease::InOutSine)
        .OnComplete(std::move(onDone));
}
