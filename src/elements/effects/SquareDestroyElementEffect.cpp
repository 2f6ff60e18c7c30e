/*
 * Collects the cells of a square around the origin, cut off at the edges of the board, and then
 * the tiles that stand on them.
 */
#include "elements/effects/SquareDestroyElementEffect.h"

#include "board/grid/BoardData.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/EffectLines.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(SquareDestroyElementEffect)

void SquareDestroyElementEffect::Init(const TileList& tilesList) {
    if (initialized) return;
    AreaEffect = affectedRatio;
    BaseDestroyElementEffect::Init(tilesList);
}

// Column by column, from the left.
void SquareDestroyElementEffect::GetAffectedElements() {
    const Match3BoardPiece* origin = OriginCell();
    const BoardData* board = origin ? origin->Board() : nullptr;
    if (!board) return;
    const BoardCoord place = origin->BoardPosition();
    // The ratio is a reach to each side: 1 around column 3 covers columns 2 to 4, nine cells in
    // all, and 0 leaves just the origin.
    for (int column = place.col - affectedRatio; column <= place.col + affectedRatio; column++) {
        for (int row = place.row - affectedRatio; row <= place.row + affectedRatio; row++) {
            // The bounds test must precede the lookup. In a corner, a reach of 1 leaves at most
            // four cells.
            Match3BoardPiece* cell = board->IsValidCoord(row, column) ? board->At(row, column) : nullptr;
            if (cell) AffectedElements.push_back(cell);
        }
    }
    AffectedTiles = Lines::TilesOn(AffectedElements, this);
}

}  // namespace Gemvale::Core::BoardElement::Effect
