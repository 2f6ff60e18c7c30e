/*
 * Runs power-ups that work without a controller. ActivatePowerUp starts listening for a tap, the
 * tap leads to UseAndFinish, and this calls the derived class's Work between the static events
 * before the host is destroyed. The path does not go through Use and Finish of the base class, so
 * IsRunning and the end hold are not touched. The area tools share DestroyTiles and differ only in
 * the condition they give it.
 */
#include "elements/powerups/BasicPowerUp.h"

#include <cstdlib>

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(BasicPowerUp)
REGISTER_CLASS(SingleTileDestroyPowerUp)
REGISTER_CLASS(LineDestroyPowerUp)
REGISTER_CLASS(SquareDestroyPowerUp)
REGISTER_CLASS(DestroyTilesByColorPowerUp)
REGISTER_CLASS(ChangeTileColorPowerUp)

namespace {
constexpr float TimeToStart = 2;  // of those that start by themselves
}  // namespace

void BasicPowerUp::ActivatePowerUp() {
    OnStartUsingAnyPowerUp(this);
    ChangeInputsToBoard();
}

void BasicPowerUp::Cancel() {
    AbstractTouchablePowerUp::Cancel();
    OnCancelUsingAnyPowerUp(this);
    // Comes after the event, because it destroys the host that listeners are handed.
    Clean();
}

void BasicPowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) {
    AbstractTouchablePowerUp::OnNewBoardPieceSelected(boardPiece, touchInfo);
    UseAndFinish();
}

void BasicPowerUp::UseAndFinish() {
    OnUsingPowerUp(this);
    OnUsingAnyPowerUp(this);
    // Work needs selectedBoardPiece, and its tile must still be there; the tap handler or
    // PickColor has checked this just before.
    Work();
    ChangeInputsToTiles();
    OnFinishUsingPowerUp(this);
    Clean();
}

template <class Condition>
void BasicPowerUp::DestroyTiles(Condition isReached) {
    TileList tiles;  // first all of them: one that goes may take others along
    selectedBoardPiece->Board()->ApplyActionToAll([&](Match3BoardPiece* cell) {
        // CanBeHit stands before the condition, so conditions may use the cell's tile without a
        // null check.
        if (cell && CanBeHit(cell->Tile()) && isReached(*cell)) tiles.push_back(cell->Tile());
    });
    for (const auto& tile : tiles) {
        // The reference is tested again because a tile destroyed earlier in this loop may have
        // taken this one with it.
        if (tile) tile->Destroy(this);
    }
}

void SingleTileDestroyPowerUp::Work() {
    selectedBoardPiece->Tile()->Destroy(this);
}

void LineDestroyPowerUp::Work() {
    const BoardCoord tapped = selectedBoardPiece->BoardPosition();
    DestroyTiles([&](const Match3BoardPiece& cell) {
        return DestroyRow ? cell.BoardPosition().row == tapped.row : cell.BoardPosition().col == tapped.col;
    });
}

void SquareDestroyPowerUp::Work() {
    const int bottomRow = selectedBoardPiece->Board()->BottomRow();
    DestroyTiles([&](const Match3BoardPiece& cell) {
        const BoardCoord way = cell.BoardPosition() - selectedBoardPiece->BoardPosition();
        // With squareLevels 1 the block is 3 by 3. Tapped one row above bottomRow, it loses its
        // lower row and clears at most 6 tiles; tapped on bottomRow, only the 3 cells above are
        // left.
        return std::abs(way.row) <= squareLevels && std::abs(way.col) <= squareLevels &&
               cell.BoardPosition().row < bottomRow;
    });
}

void DestroyTilesByColorPowerUp::OnCreate() {
    Engine::After(this, TimeToStart, [this] { ActivatePowerUp(); });
}

void DestroyTilesByColorPowerUp::Work() {
    // The colour is copied before anything is destroyed. A tapped tile that is not NORMAL still
    // gives its colour but is not cleared by this itself.
    const TileColorType color = selectedBoardPiece->Tile()->TileColor();
    DestroyTiles([&](const Match3BoardPiece& cell) {
        return cell.Tile()->TileType() == Types::TileType::NORMAL && cell.Tile()->TileColor() == color;
    });
}

void ChangeTileColorPowerUp::OnCreate() {
    if (colorSelector) colorSelector->SetActive(false);
    Engine::After(this, TimeToStart, [this] { ActivatePowerUp(); });
}

void ChangeTileColorPowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) {
    // Calls past BasicPowerUp on purpose of order: its version would use the tool at once, but the
    // work has to wait for PickColor.
    AbstractTouchablePowerUp::OnNewBoardPieceSelected(boardPiece, touchInfo);
    if (colorSelector) colorSelector->SetActive(true);
}

void ChangeTileColorPowerUp::PickColor(TileColorType color) {
    if (colorSelector) colorSelector->SetActive(false);
    // The tile may have moved or gone while the selector was open. A null cell, when nothing was
    // tapped yet, fails here too.
    if (IsValidBoardPiece(selectedBoardPiece)) {
        picked = color;
        UseAndFinish();
    } else {
        selectedBoardPiece = nullptr;  // the tile has gone meanwhile: another one, please
    }
}

void ChangeTileColorPowerUp::Work() {
    // Only the colour changes; the cell and the tile type are those of the tapped tile.
    selectedBoardPiece->Board()->BoardRenderer()->SpawnSpecificTileAt(selectedBoardPiece->BoardPosition(),
                                                                      selectedBoardPiece->Tile()->TileType(), picked);
}

}  // namespace Gemvale::Core::PowerUps
