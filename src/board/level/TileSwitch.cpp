/*
 * Carries one swap through its phases: the constructor marks the tiles, Arrive exchanges them in
 * the grid, and then they either stay with Land and Forget or go home with TurnBack and
 * ArriveBack. The flag isInGrid says whether the exchange has been made, and so which tile belongs
 * in which cell. Tiles and cells can be lost between two phases, so each phase looks again at what
 * is left before it acts.
 */
#include "board/level/TileSwitch.h"

#include "board/grid/BoardData.h"
#include "elements/Match3BoardPiece.h"
#include "elements/tiles/ComboTileBase.h"

namespace Gemvale::Core {

namespace {

void EndSwitch(DefaultTile* tile) {
    // A tile that is being destroyed keeps its flags as they are.
    if (tile->IsDestroying()) return;
    tile->SetIsTileSwitchingFrom(false);
    tile->SetIsTileSwitchingBack(false);
    tile->SetIsTileCombining(false);
    tile->SetIsMoving(false);
}

}  // namespace

TileSwitch::TileSwitch(Match3BoardPiece* src, Match3BoardPiece* dst)
    : src(src), dst(dst), source(src->Tile()), destination(dst->Tile()) {
    for (const auto& tile : Tiles()) {
        tile->movedByInput = true;
        tile->tileMovedByUser = tile == source;
    }
}

TileList TileSwitch::Tiles() const {
    TileList tiles;
    for (const auto& tile : {source, destination}) {
        if (tile) tiles.push_back(tile);
    }
    return tiles;
}

bool TileSwitch::AreBothSpecial() const {
    return dynamic_cast<ComboTileBase*>(Source()) && dynamic_cast<ComboTileBase*>(Destination());
}

// The two sides have different conditions: the moved tile must also match what it meets, the
// displaced one must not be limited to being the source.
bool TileSwitch::GoesOff() const {
    const auto* moved = dynamic_cast<ComboTileBase*>(Source());
    const auto* displaced = dynamic_cast<ComboTileBase*>(Destination());
    return (moved && moved->destroyOnSwitch && moved->CanBeMatchedWith(destination)) ||
           (displaced && displaced->destroyOnSwitch && !displaced->destroyOnlyBeingSourceOfInput);
}

const Engine::Ref<DefaultTile>& TileSwitch::OwnTile(const Engine::Ref<Match3BoardPiece>& cell) const {
    // Before the exchange src gives true != false, so source. Afterwards src gives true != true,
    // so destination, and dst gives source.
    return (cell == src) != isInGrid ? source : destination;
}

bool TileSwitch::HasNewcomer(const Engine::Ref<Match3BoardPiece>& cell) const {
    // A lost cell counts as taken, an empty one doesn't.
    return !cell || (cell->Tile() && OwnTile(cell) != cell->Tile());
}

bool TileSwitch::IsIntact(const Engine::Ref<Match3BoardPiece>& cell) const {
    if (HasNewcomer(cell)) return false;
    const DefaultTile* tile = cell->Tile();
    return !tile || (!tile->IsDestroying() && tile->BoardPiece() == cell);
}

void TileSwitch::Arrive(BoardData* board) {
    // A tile that is no longer in its cell is dropped. If another stands there, the exchange is
    // called off and isInGrid stays false; if the cell is empty, the exchange goes on with the
    // tile that is left.
    if (!src || source != src->Tile()) source = nullptr;
    if (!dst || destination != dst->Tile()) destination = nullptr;
    if (!IsIntact(src) || !IsIntact(dst)) return;
    for (const auto& tile : Tiles()) {
        tile->SetIsTileSwitchingFrom(false);
        tile->SetIsTileSwitchingBack(true);
        tile->SetIsTileCombining(false);
    }
    board->SwitchTiles(src, dst, false);
    isInGrid = true;
}

void TileSwitch::Land() const {
    for (const auto& tile : Tiles()) {
        EndSwitch(tile);
        // Without an exchange the tile still belongs to its old cell, so its picture is put back
        // there.
        if (!isInGrid && tile->BoardPiece()) tile->BoardPiece()->ResetTilePosition();
    }
}

// Also those that have been destroyed since: they may still be asked.
void TileSwitch::Forget() const {
    for (DefaultTile* tile : {source.Readable(), destination.Readable()}) {
        if (tile) tile->movedByInput = tile->tileMovedByUser = false;
    }
}

void TileSwitch::TurnBack() {
    for (const auto& tile : Tiles()) {
        tile->SetIsTileSwitchingBack(true);
        tile->SetIsMoving(true);
    }
    const bool isSrcTaken = HasNewcomer(src), isDstTaken = HasNewcomer(dst);
    // A dropped cell also keeps ArriveBack from undoing the exchange.
    if (isSrcTaken) src = nullptr;
    if (isDstTaken) dst = nullptr;
}

void TileSwitch::ArriveBack(BoardData* board) {
    if (isInGrid && !HasNewcomer(src) && !HasNewcomer(dst)) {
        board->SwitchTiles(src, dst, false);
        // From here OwnTile expects the tiles at home, and the loop below tells them from
        // newcomers by that.
        isInGrid = false;
    }
    for (const auto& cell : {src, dst}) {
        if (!cell || !cell->Tile() || HasNewcomer(cell)) continue;
        EndSwitch(cell->Tile());
        // A tile whose partner was destroyed on the way has not flown home.
        cell->ResetTilePosition();
    }
    Forget();
}

}  // namespace Gemvale::Core
