#include "content/tiles/QP_SpawnerSpecialTile.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "content/views/QP_SpawnerSpecialTileRenderer.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"

REGISTER_ENUM(SpecialSpawnType)
REGISTER_CLASS(QP_SpawnerSpecialTile)

void QP_SpawnerSpecialTile::InitComponent(bool forceInit) {
    QP_LayeredBlockerTile::InitComponent(forceInit);
    switch (spawnType) {
        case SpecialSpawnType::SPECIAL_BOMB:
        case SpecialSpawnType::SPECIAL_COLUMN:
        case SpecialSpawnType::SPECIAL_BOMB_COLOR:
        case SpecialSpawnType::SPECIAL_AIRPLANE:
            tileTypeToSpawn = Types::TileType(int(spawnType));
    }
    auto* barrel = view ? Engine::As<QP_SpawnerSpecialTileRenderer>(view) : nullptr;
    if (!barrel) return;
    barrel->SetSpecialToSpawnImage(tileTypeToSpawn);
    if (isSpecialBarrel) barrel->ActivateMetalBarrel();
}

// The special tile comes when the barrel's own destruction has ended.
void QP_SpawnerSpecialTile::BoardElementDestroy(bool destroyGO) {
    const Match3BoardPiece* cell = BoardPiece();
    if (cell && Board() && Board()->BoardRenderer()) {
        Board()->BoardRenderer()->SpawnSafelySpecificTileAt(cell->BoardPosition(), tileTypeToSpawn, TileColorType::None,
                                                            {}, false);
    }
    QP_LayeredBlockerTile::BoardElementDestroy(destroyGO);
}
