/*
 * Adapts the shared combo behaviour to single kinds of tile. The bomb hands its radius to the
 * effect, and the colour clearer remembers the colour from the swap and hands it over when its
 * effect is played. The rainbow tile passes the swapped colour to an overridable hook after the
 * base has handled the swap.
 */
#include "elements/tiles/ComboTiles.h"

#include "board/grid/BoardData.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/SquareDestroyElementEffect.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(BombTile)
REGISTER_CLASS(DestroyLineTile)
REGISTER_CLASS(DestroyTargetTile)
REGISTER_CLASS(DestroyTilesByColor)
REGISTER_CLASS(RainbowColorTile)

void BombTile::PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                                     Engine::Action endCallback) {
    if (!destructionInstance) return;
    // Set before the base executes the effect; an effect of another type keeps its own range.
    if (auto* square = Engine::As<SquareDestroyElementEffect>(destructionInstance))
        square->affectedRatio = expansiveRadiusArea;
    ComboTileBase::PlayDestructionEffect(destructionInstance, std::move(endCallback));
}

void DestroyTilesByColor::PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                                                Engine::Action endCallback) {
    if (!destructionInstance) return;
    // The base call runs Init once more, so the colour set in between has to outlast a second
    // Init.
    destructionInstance->Init({});
    destructionInstance->SetDestroyColor(destroyColor, randomColor);
    ComboTileBase::PlayDestructionEffect(destructionInstance, std::move(endCallback));
}

void DestroyTilesByColor::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    // No neighbour means a random colour. A special or colourless neighbour changes neither field,
    // so an earlier choice stands.
    if (!neighborTile) {
        randomColor = true;
    } else if (neighborTile->TileType() == Types::TileType::NORMAL &&
               neighborTile->TileColor() != TileColorType::None) {
        destroyColor = neighborTile->TileColor();
        randomColor = false;
    }
    // Last, because the base may destroy the tile, and the effect needs the colour by then.
    ComboTileBase::RaiseEventSwitchSuccess(neighborTile);
}

void RainbowColorTile::RaiseEventSwitchSuccess(DefaultTile* neighborTile) {
    ComboTileBase::RaiseEventSwitchSuccess(neighborTile);
    if (neighborTile) DestroyAllAffectedTiles(neighborTile->TileColor());
}

DefaultTile* RainbowColorTile::GetNeighborTile(int colInc, int rowInc) const {
    const Match3BoardPiece* cell = BoardPiece();
    const BoardData* board = cell ? cell->Board() : nullptr;
    // Note the order, columns first in the parameters and rows first in At: from row 3, column 4,
    // GetNeighborTile(1, 0) reads row 3, column 5.
    const Match3BoardPiece* other =
        board ? board->At(cell->BoardPosition().row + rowInc, cell->BoardPosition().col + colInc) : nullptr;
    DefaultTile* tile = other ? other->Tile() : nullptr;
    return tile && tile->TileType() == Types::TileType::NORMAL ? tile : nullptr;
}

}  // namespace Gemvale::Core::BoardElement
