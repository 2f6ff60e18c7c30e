/*
 * Picks out the ordinary tiles of one colour across the whole board for the base effect to
 * destroy. The colour has to be set before the tiles are gathered, either given by the caller or
 * drawn by the effects controller.
 */
#include "elements/effects/DestroyByColorElementEffect.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectsController.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(DestroyByColorElementEffect)

void DestroyByColorElementEffect::SetDestroyColor(TileColorType color, bool random) {
    randomColor = random;
    Controller::EffectsController* effects = random ? Match3BoardGameLogic::Instance()->EffectsController() : nullptr;
    // The given colour also serves as the fallback when a random one is wanted but there is no
    // controller.
    destroyColor = effects ? effects->GetRandomColorForDestroyByColorEffect() : color;
}

void DestroyByColorElementEffect::GetAffectedElements() {
    // None is also what the controller returns without a board or provider; the effect then
    // reaches nothing.
    if (destroyColor == TileColorType::None) return;
    ReachTiles([this](const DefaultTile& tile) { return tile.TileColor() == destroyColor && !tile.IsRetained(); });
}

void DestroyByColorElementEffect::ReachTiles(const std::function<bool(const DefaultTile&)>& isReached) {
    BoardData::Current()->ApplyActionToAll([&](Match3BoardPiece* cell) {
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (!tile || tile->TileType() != Types::TileType::NORMAL || !isReached(*tile)) return;
        if (!tile->CanBeAffectedByEffect(this)) return;
        // Cell and tile are added together, so both lists keep the same order and length, without
        // empty entries.
        AffectedElements.push_back(cell);
        AffectedTiles.push_back(tile);
    });
}

}  // namespace Gemvale::Core::BoardElement::Effect
