#include "elements/effects/BaseDestroyElementEffect.h"

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "elements/effects/EffectLines.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(BaseDestroyElementEffect)

void BaseDestroyElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    destroyAffectedTogether = delayBetweenDestroyAffectedElements == 0;
    shockwaveAffectedTogether = delayBetweenShockwaveAffectedElements == 0;
    destroyEffectAfterAffectedElementsFinished = destroyDuration == 0;
    AbstractDestroyElementEffect::Init(tilesList);
}

// The routines begin before the start is told; their first wait takes at least a frame.
void BaseDestroyElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    if (onFinish) OnFinishEffect = std::move(onFinish);
    BoardElement = elementPosition;
    GetAffectedElements();
    SortAffectedElements();
    RetainAffectedElements();
    LockAffectedElements();
    if (expansiveRatio > 0) GetNeighboursElements();
    Engine::StartRoutine(this, DelayedExecution());
    Engine::StartRoutine(this, ReturnCallback());
    PlayViewEffect();
    RaiseOnEffectStart();
}

void BaseDestroyElementEffect::RaiseOnEffectStart() {
    allElementsDestroyed = false;
    isRunning = true;
    AbstractDestroyElementEffect::RaiseOnEffectStart();
}

void BaseDestroyElementEffect::RaiseOnEffectEnd() {
    if (!allElementsDestroyed) {
        destroyEffectAfterAffectedElementsFinished = true;
        return;
    }
    isRunning = false;
    ReleaseAffectedElements();
    UnlockAffectedElements();
    ClearAffectedElements();
    AbstractDestroyElementEffect::RaiseOnEffectEnd();
}

Engine::Routine BaseDestroyElementEffect::DelayedExecution() {
    co_await Engine::Seconds(timeToStartDestroyAffectedElements);
    PlayShockwave();
    co_await Engine::Seconds(delayBetweenShockwaveAndDestroy);
    DestroyAffectedElements();
}

Engine::Routine BaseDestroyElementEffect::ReturnCallback() {
    co_await Engine::Seconds(destroyDuration);
    RaiseOnEffectEnd();
}

// Whom it reaches, and who is kept from others meanwhile.

void BaseDestroyElementEffect::GetNeighboursElements() {
    Lines::AddNeighbours(AffectedElements, BoardElement, NeigbourElements);
}

void BaseDestroyElementEffect::RetainAffectedElements() {
    for (const auto& tile : AffectedTiles) {
        if (tile && !tile->IsRetained()) tile->Retain(this, false);
    }
}

void BaseDestroyElementEffect::LockAffectedElements() {
    if (!blockAffectedBoardPiecesUntilFinish) return;
    if (BoardElement && !BoardElement->IsLocked()) elementHolds.emplace_back(BoardElement, this);
    for (const auto& element : AffectedElements) {
        if (element && !element->IsLocked()) elementHolds.emplace_back(element, this);
    }
}

void BaseDestroyElementEffect::ClearAffectedElements() {
    AffectedElements.clear();
    AffectedTiles.clear();
}

// The shockwave.

void BaseDestroyElementEffect::PlayShockwave() {
    if (shockwaveAffectedTogether) {
        ShockwaveAffectedElementsInmediate();
    } else {
        Engine::StartRoutine(this, ShockwaveAffectedElementsDelayed());
    }
}

void BaseDestroyElementEffect::ShockwaveAffectedElementsInmediate() {
    for (const auto& element : NeigbourElements) ShockwaveAffectedElement(element);
}

Engine::Routine BaseDestroyElementEffect::ShockwaveAffectedElementsDelayed() {
    for (std::size_t i = 0; i < NeigbourElements.size(); i++) {
        if (!NeigbourElements[i]) continue;
        ShockwaveAffectedElement(NeigbourElements[i]);
        co_await Engine::Seconds(delayBetweenShockwaveAffectedElements);
    }
}

// The destruction.

void BaseDestroyElementEffect::DestroyAffectedElements() {
    if (destroyAffectedTogether) {
        DestroyAffectedElementsInmediate();
    } else {
        Engine::StartRoutine(this, DestroyAffectedElementsDelayed());
    }
}

void BaseDestroyElementEffect::DestroyAffectedElementsInmediate() {
    for (std::size_t i = 0; i < AffectedElements.size(); i++) DestroyElementAt(i);
    EndDestroyPass();
}

Engine::Routine BaseDestroyElementEffect::DestroyAffectedElementsDelayed() {
    for (std::size_t i = 0; i < AffectedElements.size(); i++) {
        if (DestroyElementAt(i)) co_await Engine::Seconds(delayBetweenDestroyAffectedElements);
    }
    EndDestroyPass();
}

bool BaseDestroyElementEffect::DestroyElementAt(std::size_t index) {
    NotifyAffectedElement(AffectedElements[index]);
    DefaultTile* tile = index < AffectedTiles.size() ? AffectedTiles[index] : nullptr;
    if (!IsPossibleDestroyAffectedElement(tile)) return false;
    DestroyAffectedElement(tile, false, true, {});
    return true;
}

void BaseDestroyElementEffect::EndDestroyPass() {
    allElementsDestroyed = true;
    if (destroyEffectAfterAffectedElementsFinished) RaiseOnEffectEnd();
}

void BaseDestroyElementEffect::DestroyAffectedElement(Match3BoardElement* element, bool /*forceDestroy*/,
                                                      bool useEffect, Engine::Action OnDestroyed) {
    auto* tile = element ? Engine::As<DefaultTile>(element) : nullptr;
    if (!tile) {
        OnDestroyed();
        return;
    }
    tile->Release(this);
    tile->Destroy(this, true, useEffect, std::move(OnDestroyed));
}

void BaseDestroyElementEffect::NotifyAffectedElement(Match3BoardElement* element) {
    if (element) element->ElementAffectedBy(this);
}

}  // namespace Gemvale::Core::BoardElement::Effect
