/*
 * Sends an effect from where its host stands to a board element, then finishes there and removes
 * the host. A search asks the current win condition for a target first, then falls back to a
 * random tile; with neither it skips the flight and goes straight to the finish. The flight is one
 * routine of take-off wait, movement and landing wait, and the finish is a second routine. One
 * hold spans the time from take-off until the host is destroyed, and another keeps the target
 * until just before it is destroyed.
 */
#include "elements/effects/TargetTravellerElementEffect.h"

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/FlyToTarget.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/views/StrechyTileView.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(TargetTravellerElementEffect)

void TargetTravellerElementEffect::OnDestroy() {
    // Both holds go here too, for an effect that is removed in mid-flight and never reaches the
    // end of FinishTravelCoroutine.
    targetHold.Release();
    endHold.Release();
}

void TargetTravellerElementEffect::Init(bool destroyTarget, AbstractDestroyElementEffect* newDropEffect) {
    // A null effect keeps the one set before, so calling this again can change the destroy flag
    // alone.
    if (newDropEffect) dropEffect = newDropEffect;
    destroyTargetWhenFinish = destroyTarget;
    if (!effectView) effectView = dynamic_cast<TravellerEffectView*>(GetInChildren<BoardComponent::View>());
}

void TargetTravellerElementEffect::TravelToTarget(Match3BoardElement* target, Finished finishCallback) {
    if (finishCallback) OnFinishTravel = std::move(finishCallback);
    FlyTo(target);
}

void TargetTravellerElementEffect::SearchAndTravelToTarget(Finished finishCallback) {
    if (finishCallback) OnFinishTravel = std::move(finishCallback);
    Match3BoardElement* target = GetBestTargetFromWinCondition();
    if (!target) target = GetRandomTarget();
    if (target) {
        FlyTo(target);
    } else {
        // The finish callback still comes, so a caller waiting for it is not left hanging; it sees
        // a null targetElement.
        targetElement = nullptr;
        FinishTravel();
    }
}

void TargetTravellerElementEffect::FlyTo(Match3BoardElement* target) {
    targetElement = target;
    // The target is held before the routine starts, so it is already taken during the take-off
    // wait. An effect that will not destroy its target does not hold it.
    if (destroyTargetWhenFinish) targetHold = ElementHold::Retaining(target, this);
    Engine::StartRoutine(this, TravelToTargetCoroutine());
}

Engine::Routine TargetTravellerElementEffect::WaitForTarget() {
    co_await Engine::Seconds(waitToRetrySearch);
    // The empty callback leaves the one stored by an earlier search in place.
    SearchAndTravelToTarget({});
}

Match3BoardElement* TargetTravellerElementEffect::GetBestTargetFromWinCondition() {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    return goal ? goal->GetBestElementTarget() : nullptr;
}

Match3BoardElement* TargetTravellerElementEffect::GetRandomTargetFromWinCondition() {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    return goal ? goal->GetRandomElementTarget() : nullptr;
}

Match3BoardElement* TargetTravellerElementEffect::GetRandomTarget() {
    std::vector<DefaultTile*> candidates;
    BoardData::Current()->ApplyActionToAll([&](Match3BoardPiece* cell) {
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        // Tiles that are held, moving or already on their way out are passed over. This filter
        // covers the random choice only; a target named by the win condition is taken as it comes.
        if (tile && tile->IsDestructible() && !tile->IsRetained() && !tile->IsDestroying() && !tile->sourceDestroy &&
            !tile->destroyer && !tile->IsMoving())
            candidates.push_back(tile);
    });
    if (candidates.empty()) return nullptr;
    // The last one only when there is no other.
    return candidates[Engine::Random::Int(0, int(candidates.size()) - 1)];
}

// The flight.

void TargetTravellerElementEffect::StartTravel() {
    endHold = LevelEndHold(this);
    OnStartTravel(this);
    if (effectView) effectView->StartTravel();
}

// With the default times this takes about 0.3 + 1 + 0.3 = 1.6 seconds from take-off to
// FinishTravel.
Engine::Routine TargetTravellerElementEffect::TravelToTargetCoroutine() {
    StartTravel();
    co_await Engine::Seconds(takeOffTime);
    co_await MovementCoroutine({this, &TargetTravellerElementEffect::EndMovement});
    co_await Engine::Seconds(landingTime);
    FinishTravel();
}

Engine::Routine TargetTravellerElementEffect::MovementCoroutine(Engine::Action callback) {
    if (effectView) effectView->LoopTravelStart();
    // Reset for each flight, so that StartLanding can switch the view once more.
    landingStarted = false;
    const Match3BoardElement* target = targetElement.Readable();
    // If the target has gone during take-off, the effect moves to its own position, and the flight
    // still takes its full moveTime.
    Utils::GemvaleTools::MoveTweenActionWithPath(Host(), target ? target->Host()->Position() : Host()->Position(),
                                                 moveTime, -0.5f, 0.5f, std::move(callback))
        .SetEase(Engine::Ease::InOutQuad);
    // The routine waits by the clock, not for the tween; the tween's callback only starts the
    // landing in the view.
    co_await Engine::Seconds(moveTime);
}

void TargetTravellerElementEffect::EndMovement() {
    StartLanding();
}

void TargetTravellerElementEffect::StartLanding() {
    // The exchange sets the flag even without a view, and a second call in the same flight does
    // nothing.
    if (!std::exchange(landingStarted, true) && effectView) effectView->LoopTravelEnd();
}

void TargetTravellerElementEffect::FinishTravel() {
    if (effectView) effectView->FinishTravel();
    Engine::StartRoutine(this, FinishTravelCoroutine());
}

Engine::Routine TargetTravellerElementEffect::FinishTravelCoroutine() {
    if (destroyTargetWhenFinish && targetElement) {
        // The drop effect reads the target's position and cell, so it must come before the target
        // is destroyed.
        DropEffect();
        targetHold.Release();
        // Checked again here because the drop effect may already have begun to destroy the same
        // target.
        if (!targetElement->IsDestroying()) targetElement->Destroy(this);
    }
    OnFinishTravel(this);
    co_await Engine::Seconds(delayToDestroy);
    // Held through delayToDestroy as well, and let go only when the host is about to be removed.
    endHold.Release();
    Engine::Destroy(Host());
}

void TargetTravellerElementEffect::DropEffect() {
    if (!dropEffect) return;
    dropEffect->Host()->SetActive(true);
    dropEffect->Host()->SetPosition(targetElement->Host()->Position());
    dropEffect->Init({});
    dropEffect->Execute(VZ3Utils::GetBoardPiece(targetElement), {});
}

}  // namespace Gemvale::Core::BoardElement::Effect
