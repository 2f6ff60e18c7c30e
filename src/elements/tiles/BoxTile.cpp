#include "elements/tiles/BoxTile.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/spawning/TileSpawnRule.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(BoxTile)

void BoxTile::BoardElementDestroy(bool destroyGO) {
    SpawnNewTile();  // first, or a spawner would fill the cell
    DefaultTile::BoardElementDestroy(destroyGO);
}

void BoxTile::SpawnNewTile() {
    Match3BoardPiece* cell = BoardPiece();
    Data::Match3BoardRenderer* builder = cell ? cell->BoardRenderer() : nullptr;
    if (!builder || !spawnRule || spawnRule->ruleEntries.empty()) return;
    if (std::exchange(hasLeftTile, true)) return;  // a box that is joined with others ends twice
    spawnRule->boardData = cell->Board();
    DefaultTile* tile = spawnRule->SpawnNewTile(false, nullptr, nullptr);
    if (!tile) return;
    DefaultTile* other = cell->Tile();
    builder->AttachTileToBoardAt(cell, tile);
    if (!other || other == this) return;
    other->SetInitialized(false);  // nobody has destroyed it: no goal counts it
    Engine::Destroy(other->Host());
}

}  // namespace Gemvale::Core::BoardElement
