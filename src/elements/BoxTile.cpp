/*
 * Puts a new tile into the cell of a box when the box is destroyed, if the cell has a renderer and
 * the spawn rule has entries.
 */
#include "elements/BoxTile.h"

#include "board/BoardData.h"
#include "board/Match3BoardRenderer.h"
#include "board/TileSpawnRule.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(BoxTile)

void BoxTile::BoardElementDestroy(bool destroyGO) {
    // First, because it takes the box out of the cell that the new tile is to fill.
    DefaultTile::BoardElementDestroy(destroyGO);
    SpawnNewTile();
}

void BoxTile::SpawnNewTile() {
    Match3BoardPiece* cell = BoardPiece();
    Data::Match3BoardRenderer* builder = cell ? cell->BoardRenderer() : nullptr;
    if (!builder || !spawnRule || spawnRule->ruleEntries.empty()) return;
    spawnRule->boardData = cell->Board();
    if (DefaultTile* tile = spawnRule->SpawnNewTile(false, nullptr, nullptr))
        builder->AttachTileToBoardAt(cell, tile, false, false, true, false);
}

}  // namespace Gemvale::Core::BoardElement
