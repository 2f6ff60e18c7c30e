/*
 * Gives special tiles their ways of going off. A tap on a tile that is already selected, or a
 * successful swap, leads to Destroy, subject to the flags; PlayDestructionEffect then prepares an
 * effect and runs it from the tile's cell. Such tiles never match, they only combine with their
 * own kind.
 */
#include "elements/tiles/ComboTileBase.h"

#include "board/level/Match3BoardGameLogic.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(ComboTileBase)

void ComboTileBase::PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                                          Engine::Action endCallback) {
    if (!destructionInstance) return;
    // Init has to come before Execute, which starts the effect.
    destructionInstance->Init({});
    destructionInstance->Execute(BoardPiece(), [endCallback](AbstractDestroyElementEffect*) { endCallback(); });
}

bool ComboTileBase::CanMatchWith(DefaultTile*) const {
    return false;
}

bool ComboTileBase::CanCombineWith(DefaultTile* otherTile) const {
    // Only this tile is asked whether it can be combined; the other just has to be a combo tile.
    return CanBeCombined() && otherTile && Engine::As<ComboTileBase>(otherTile);
}

void ComboTileBase::RaiseEventTileTap() {
    // Checked before the base handles the tap, or the selecting tap could set it off too.
    CheckTapDestroy();
    DefaultTile::RaiseEventTileTap();
}

// The first tap selects it.
void ComboTileBase::CheckTapDestroy() {
    if (IsSelected() && destroyOnTap && !IsDestroying()) DestroyOnTap();
}

// One that somebody else holds stays, and the player keeps the move.
void ComboTileBase::DestroyOnTap() {
    if (!Destroy(this)) return;
    if (consumeMoveOnSelect) Match3BoardGameLogic::Instance()->CountUserMove();
}

void ComboTileBase::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    const bool isPair = neighborTile && neighborTile->TileType() == TileType();  // left to the rule that joins them
    if (!destroyOnSwitch || isPair || IsDestroying() || IsRetained()) return;
    if (destroyOnlyBeingSourceOfInput && !tileMovedByUser) return;
    Destroy(this);
}

bool ComboTileBase::HasPossibleMovement() const {
    // A tap needs no free neighbour, so a hemmed-in tile still counts as a move.
    if (destroyOnTap) return true;
    const Match3BoardPiece* cell = BoardPiece();
    if (!destroyOnSwitch || !cell) return false;
    for (Match3BoardPiece* neighbour : {cell->Top(), cell->Bottom(), cell->Right(), cell->Left()}) {
        if (neighbour && CanMoveAt(neighbour)) return true;
    }
    return false;
}

}  // namespace Gemvale::Core::BoardElement
