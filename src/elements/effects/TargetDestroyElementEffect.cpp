/*
 * Sends out travellers that look for their own targets, then lets the base class deal with the
 * cells around the start. One effect sends several plain travellers; the other sends a single one
 * that carries a further effect, chosen in Init from the joined tiles.
 */
#include "elements/effects/TargetDestroyElementEffect.h"

#include "board/grid/BoardData.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(TargetDestroyElementEffect)
REGISTER_CLASS(TargetDropElementEffect)

namespace {

void AddStraightNeighbours(const Match3BoardPiece* cell, ElementList& elements) {
    // At the edge of the board some neighbours are null and are skipped.
    for (Match3BoardPiece* neighbour : {cell->Top(), cell->Left(), cell->Right(), cell->Bottom()}) {
        if (neighbour) elements.push_back(neighbour);
    }
}

}  // namespace

void TargetDestroyElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    AreaEffect = affectedRatio;
    BaseDestroyElementEffect::Init(tilesList);
}

void TargetDestroyElementEffect::GetAffectedElements() {
    // Only a cell will do as the starting element; with anything else nothing is collected, though
    // the travellers still leave.
    auto* cell = BoardElement ? Engine::As<Match3BoardPiece>(BoardElement) : nullptr;
    if (!cell) return;
    AffectedElements.push_back(cell);
    AddStraightNeighbours(cell, AffectedElements);
}

void TargetDestroyElementEffect::DestroyAffectedElements() {
    InstanceTravellers();
    BaseDestroyElementEffect::DestroyAffectedElements();
}

void TargetDestroyElementEffect::InstanceTravellers() {
    BoardDataProvider* provider = BoardData::Current()->Provider();
    // The ratio also serves as the number of travellers: 3 sends up to three, 0 sends none. When
    // the provider has none to give, that turn is skipped.
    for (int i = 0; i < affectedRatio; i++) {
        targetTraveller =
            provider->GetTravellerEffect(targetTravellerPrefab, Host()->Position() + Engine::Vector3(0, 0, -5));
        if (!targetTraveller) continue;
        // Init goes before the search. The null means that this traveller carries no further
        // effect.
        targetTraveller->Init(true, nullptr);
        targetTraveller->SearchAndTravelToTarget({});
    }
}

void TargetDropElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    BaseDestroyElementEffect::Init(tilesList);
    effectCandidate.Choose(effectsToSpawn, tilesList);
}

void TargetDropElementEffect::GetAffectedElements() {
    const auto* cell = BoardElement ? Engine::As<Match3BoardPiece>(BoardElement) : nullptr;
    // Unlike TargetDestroyElementEffect, this leaves out the cell itself and takes only its
    // neighbours.
    if (cell) AddStraightNeighbours(cell, AffectedElements);
}

void TargetDropElementEffect::DestroyAffectedElements() {
    InstanceTraveller();
    BaseDestroyElementEffect::DestroyAffectedElements();
}

AbstractDestroyElementEffect* TargetDropElementEffect::GetEffectForCombo() {
    return effectCandidate.MakeEffect();
}

void TargetDropElementEffect::InstanceTraveller() {
    AbstractDestroyElementEffect* dropped = GetEffectForCombo();
    if (!targetTravellerPrefab) return;
    targetTraveller =
        Engine::Instantiate(targetTravellerPrefab.Readable(), Host()->Position() + Engine::Vector3(0, 0, -10),
                            Engine::Quaternion(1, 0, 0, 0))
            ->Get<TargetTravellerElementEffect>();
    if (!targetTraveller) return;
    // The carried effect is still inactive here, and it is null if no entry matched the joined
    // tiles.
    targetTraveller->Init(true, dropped);
    targetTraveller->SearchAndTravelToTarget({});
}

}  // namespace Gemvale::Core::BoardElement::Effect
