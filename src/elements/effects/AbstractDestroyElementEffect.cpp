#include "elements/effects/AbstractDestroyElementEffect.h"

#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "elements/effects/EffectsController.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(AbstractDestroyElementEffect)

namespace {

Controller::EffectsController* Running() {
    return Match3BoardGameLogic::IsInstanceValid() ? Match3BoardGameLogic::Instance()->EffectsController() : nullptr;
}

}  // namespace

void AbstractDestroyElementEffect::OnDestroy() {
    // Also one that is cut short lets go of everything, and must not hold up the level's end.
    if (Controller::EffectsController* effects = Running()) effects->RemoveEffect(this);
    ReleaseAffectedElements();
    UnlockAffectedElements();
    endHold.Release();
}

void AbstractDestroyElementEffect::Init(const TileList& /*tilesList*/) {
    if (initialized) return;
    AffectedElements.clear();
    AffectedTiles.clear();
    NeigbourElements.clear();
    VisitedElements.clear();
    InitView();
    initialized = true;
    endHold = LevelEndHold(this);
}

void AbstractDestroyElementEffect::InitView() {
    if (!view) view = GetInChildren<BoardComponent::View>();
    if (view) view->Init(this, false);
}

void AbstractDestroyElementEffect::PlayViewEffect() {
    if (view) view->DestroyView(this, true, {});
}

void AbstractDestroyElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    if (onFinish) OnFinishEffect = std::move(onFinish);
    BoardElement = elementPosition;
    GetAffectedElements();
    RaiseOnEffectStart();
}

void AbstractDestroyElementEffect::RaiseOnEffectStart() {
    if (Controller::EffectsController* effects = Running()) effects->AddEffect(this);
    OnStartEffect(this);
}

void AbstractDestroyElementEffect::RaiseOnEffectEnd() {
    if (Controller::EffectsController* effects = Running()) effects->RemoveEffect(this);
    std::exchange(OnFinishEffect, {})(this);
    Engine::StartRoutine(this, DestroyDelayed());
}

Engine::Routine AbstractDestroyElementEffect::DestroyDelayed() {
    co_await Engine::Seconds(delayToDestroyEffect);
    Engine::Destroy(Host());
}

void AbstractDestroyElementEffect::ReleaseAffectedElements() {
    for (const auto& tile : AffectedTiles) {
        if (tile && tile->owner == this) tile->Release(this);
    }
}

void AbstractDestroyElementEffect::UnlockAffectedElements() {
    elementHolds.clear();
}

void AbstractDestroyElementEffect::ShockwaveAffectedElement(Match3BoardElement* element) {
    const auto* cell = element ? Engine::As<Match3BoardPiece>(element) : nullptr;
    const DefaultTile* tile = cell ? cell->Tile() : nullptr;
    const Match3BoardElement* origin = BoardElement.Readable();
    if (tile && tile->view && origin) tile->view->AffectedByShockwave(origin->Host()->LocalPosition());
}

Match3BoardPiece* AbstractDestroyElementEffect::OriginCell() const {
    return VZ3Utils::GetBoardPiece(BoardElement.Readable());
}

}  // namespace Gemvale::Core::BoardElement::Effect
