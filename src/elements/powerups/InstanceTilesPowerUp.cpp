/*
 * Swaps randomly chosen ordinary tiles for the configured ones. Init calls Use at once if the
 * board is already active, or else on the first OnShowBoard; Execute starts the SpawnTiles
 * routine. That picks the cells, retains them, waits if the board was not ready beforehand,
 * replaces the tiles one by one, releases the cells and calls Finish. The list of places made at
 * the start is shared by retaining, spawning and releasing, so all three work on the same
 * coordinates.
 */
#include "elements/powerups/InstanceTilesPowerUp.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(PowerUpTileInfo)
REGISTER_CLASS(InstanceTilesPowerUp)

void InstanceTilesPowerUp::Clean() {
    // The handler is removed here too, for a booster that is cleaned up while it still waits for
    // the board.
    if (auto* logic = Match3BoardGameLogic::Existing())
        logic->OnShowBoard.Remove(this, &InstanceTilesPowerUp::HandleOnShowBoard);
    AbstractPowerUp::Clean();
}

void InstanceTilesPowerUp::Init() {
    if (!executeAfterShowBoard) return;
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Instance();
    const Data::BoardData* board = logic->CurrentBoardData();
    if (board && board->Host()->ActiveInHierarchy()) {
        // Set before Use, because SpawnTiles reads it to leave out the opening delay.
        isBoardReady = true;
        Use({});
    } else {
        logic->OnShowBoard.Add(this, &InstanceTilesPowerUp::HandleOnShowBoard);
    }
}

void InstanceTilesPowerUp::HandleOnShowBoard(Data::BoardData*) {
    // Removed first, so that showing a board again doesn't use the booster a second time.
    Match3BoardGameLogic::Instance()->OnShowBoard.Remove(this, &InstanceTilesPowerUp::HandleOnShowBoard);
    Use({});
}

void InstanceTilesPowerUp::Execute(Engine::Action finishCallback) {
    Engine::StartRoutine(this, SpawnTiles());
    AbstractPowerUp::Execute(finishCallback);
}

Engine::Routine InstanceTilesPowerUp::SpawnTiles() {
    const std::vector<Place> places = SelectBoardCoordsToSpawn();
    // True only when tilesConfig is empty: a board without candidates still gives one place per
    // entry, just without coordinates.
    if (places.empty()) {
        Finish();
        co_return;
    }
    // Held before the first wait: a retained cell fails IsValidBoardPieceToSpawn, so another
    // booster of this kind can't pick it meanwhile.
    RetainBoardCoords(places);
    if (!isBoardReady) co_await Engine::Seconds(timeBeforeExecuteEffectAfterShowBoard);
    for (const Place& place : places) {
        for (const BoardCoord coord : place.coords) {
            SpawnTile(coord, place.tile.tileType, place.tile.tileColor);
            // The pause follows the last tile too: three tiles at 0.2 s keep the cells held for
            // about 0.6 s after the opening delay.
            co_await Engine::Seconds(timeBetweenSpawns);
        }
    }
    ReleaseBoardCoords(places);
    Finish();
}

std::vector<InstanceTilesPowerUp::Place> InstanceTilesPowerUp::SelectBoardCoordsToSpawn() {
    std::vector<BoardCoord> candidates;
    if (const Data::BoardData* board = BoardData()) {
        board->ApplyActionToAll([&](Match3BoardPiece* cell) {
            if (cell && IsValidBoardPieceToSpawn(cell) && IsValidTileToChange(cell->Tile()))
                candidates.push_back(cell->BoardCoord());
        });
    }
    std::vector<Place> places;
    for (const PowerUpTileInfo& info : tilesConfig) {
        Place& place = places.emplace_back();
        place.tile = info;
        // Entries draw in order from one shared pool. With 3 candidates and amounts of 2 and 2,
        // the first entry gets two cells, the second gets one and logs the error.
        for (int i = 0; i < info.amount; i++) {
            if (candidates.empty()) {
                Debug::LogError("[InstanceTilesPowerUp] There aren't valid coordinate to instantiate power up");
                break;
            }
            // The upper bound has to be an excluded one: with 5 candidates only 0 to 4 may index
            // the list.
            const int index = Engine::Random::Int(0, int(candidates.size()));
            place.coords.push_back(candidates[index]);
            // Taking the cell out of the pool keeps two new tiles from landing on the same one.
            candidates.erase(candidates.begin() + index);
        }
    }
    return places;
}

bool InstanceTilesPowerUp::IsValidBoardPieceToSpawn(const Match3BoardPiece* boardPiece) const {
    return !boardPiece->IsEmpty() && !boardPiece->IsRetained();
}

bool InstanceTilesPowerUp::IsValidTileToChange(const DefaultTile* tile) const {
    return tile && tile->TileType() == Types::TileType::NORMAL && !tile->IsDestroying();
}

void InstanceTilesPowerUp::SpawnTile(BoardCoord boardCoord, Types::TileType type, TileColorType color) {
    const DefaultTile* tile = BoardData()->BoardRenderer()->SpawnSpecificTileAt(boardCoord, type, color);
    if (tile && effectToSpawn)
        Engine::Instantiate(effectToSpawn, tile->WorldPosition(), Engine::Quaternion(1, 0, 0, 0), tile->Host());
}

Data::BoardData* InstanceTilesPowerUp::BoardData() {
    // A cached board that is no longer active is replaced by the current one.
    if (!boardData || !boardData->Host()->ActiveInHierarchy()) boardData = BoardData::Current();
    return boardData;
}

void InstanceTilesPowerUp::RetainBoardCoords(const std::vector<Place>& places) {
    for (const Place& place : places) {
        for (const BoardCoord coord : place.coords) {
            if (Match3BoardPiece* cell = BoardData()->At(coord)) cell->Retain(this, false);
        }
    }
}

void InstanceTilesPowerUp::ReleaseBoardCoords(const std::vector<Place>& places) {
    for (const Place& place : places) {
        for (const BoardCoord coord : place.coords) {
            if (Match3BoardPiece* cell = BoardData()->At(coord)) cell->Release(this);
        }
    }
}

}  // namespace Gemvale::Core::PowerUps
