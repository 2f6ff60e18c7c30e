/*
 * Turns "Match" sound events into the match sound, and plays the stop sound once no element has
 * been destroyed for multiplierWait seconds. Destroying the last found matches starts the
 * countdown, and each element destroyed after that sets it back to full. Both handlers work
 * through timeToWait, which the running routine counts down.
 */
#include "content/play/QP_StopMultiplierSoundController.h"

#include "elements/Match3BoardElement.h"
#include "engine/Time.h"
#include "engine/register/Register.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "services/sound/SoundEventDispatcher.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_StopMultiplierSoundController)

using Gemvale::Sounds::SoundEventDispatcher;

void QP_StopMultiplierSoundController::InitializeController() {
    AbstractController::InitializeController();
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &QP_StopMultiplierSoundController::HandleOnAnyElementDestroyed);
    AbstractMatchesFinder::OnDestroyLastFoundMatches.Add(
        this, &QP_StopMultiplierSoundController::HandleOnDestroyLastFoundMatches);
    if (auto* sounds = SoundEventDispatcher::Instance())
        sounds->OnPostEvent.Add(this, &QP_StopMultiplierSoundController::HandleOnPostEvent);
}

void QP_StopMultiplierSoundController::OnDestroy() {
    AbstractController::OnDestroy();
    Match3BoardElement::OnAnyElementDestroyed.Remove(this,
                                                     &QP_StopMultiplierSoundController::HandleOnAnyElementDestroyed);
    AbstractMatchesFinder::OnDestroyLastFoundMatches.Remove(
        this, &QP_StopMultiplierSoundController::HandleOnDestroyLastFoundMatches);
    if (auto* sounds = SoundEventDispatcher::Existing())
        sounds->OnPostEvent.Remove(this, &QP_StopMultiplierSoundController::HandleOnPostEvent);
}

void QP_StopMultiplierSoundController::HandleOnPostEvent(const std::string& name) {
    if (name == "Match") SoundManager::Play(SoundEvents::TILE_MATCH);
}

void QP_StopMultiplierSoundController::HandleOnAnyElementDestroyed(Match3BoardElement*) {
    // Only prolongs a wait that is under way. Without one nothing reads the value, as the routine
    // sets its own at the start.
    timeToWait = multiplierWait;
}

void QP_StopMultiplierSoundController::HandleOnDestroyLastFoundMatches() {
    // Two routines would both subtract from timeToWait, so it would run out too soon and the stop
    // sound would play twice.
    Engine::StopAllRoutines(this);
    Engine::StartRoutine(this, WaitForMultiplierReset());
}

Engine::Routine QP_StopMultiplierSoundController::WaitForMultiplierReset() {
    timeToWait = multiplierWait;
    // With a wait of 0.5, an element destroyed 0.4 seconds in moves the end to about 0.9.
    while (timeToWait > 0) {
        timeToWait -= Engine::Time::Delta();
        co_await Engine::NextFrame();
    }
    SoundManager::Play(SoundEvents::TILE_MATCH_STOP);
}
