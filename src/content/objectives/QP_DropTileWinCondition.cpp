/*
 * Tunes the number of items to bring down and answers questions about them: which are on the
 * board, and from which cells more can come. The list of items is read afresh at each call,
 * whereas the cells are looked up once and kept.
 */
#include "content/objectives/QP_DropTileWinCondition.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/Match3BoardPiece.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_DropTileWinCondition)

void QP_DropTileWinCondition::InitComponent() {
    DropTileWinCondition::InitComponent();
    ConfigureDestroyNumber();
}

void QP_DropTileWinCondition::ConfigureDestroyNumber() {
    // MinDrops is a float but the tuning works on whole numbers, so a fraction is cut off: 3.7
    // goes in as 3.
    MinDrops = float(GetTweaksDestroyNumber(int(MinDrops)));
}

Engine::Sprite* QP_DropTileWinCondition::GetDisplayerThumbnail() {
    return ThumbnailOfConditionTile();
}

std::string QP_DropTileWinCondition::GetLevelType(AbstractLoseCondition* /*loseCondition*/) {
    return "Drop";
}

TileList QP_DropTileWinCondition::GetExistingTiles() const {
    BoardData* board = BoardData::Current();
    return board ? board->GetTilesByTileType(TileType::DROPPER) : TileList();
}

const std::vector<BoardCoord>& QP_DropTileWinCondition::GetSpawnersCoords() {
    // The optional tells a list not yet asked for from one that came out empty, so an empty result
    // is not searched for again.
    if (spawnersCoords) return *spawnersCoords;
    spawnersCoords.emplace();
    const BoardData* board = BoardData::Current();
    if (!board) return *spawnersCoords;
    for (const auto& spawner : board->Spawners()) {
        // A spawner without a cell has no position to report.
        if (!spawner || !spawner->BoardPiece()) continue;
        const auto& types = spawner->possibleSpecialTilesTypes;
        if (std::find(types.begin(), types.end(), TileType::DROPPER) != types.end())
            spawnersCoords->push_back(spawner->BoardPiece()->BoardPosition());
    }
    return *spawnersCoords;
}
