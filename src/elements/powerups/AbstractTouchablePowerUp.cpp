/*
 * Switches the board's input between swiping tiles and tapping one cell for a power-up. While it
 * waits, it holds dragging back and listens for taps; a tap on a valid cell is stored in
 * selectedBoardPiece and handed to OnNewBoardPieceSelected, where derived classes start their
 * work. Deselecting or cancelling gives the input back to the tiles.
 */
#include "elements/powerups/AbstractTouchablePowerUp.h"

#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"
#include "matching/TileSwitchInput.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(AbstractTouchablePowerUp)

void AbstractTouchablePowerUp::Select() {
    AbstractPowerUp::Select();
    ChangeInputsToBoard();
}

void AbstractTouchablePowerUp::Deselect() {
    AbstractPowerUp::Deselect();
    ChangeInputsToTiles();
}

void AbstractTouchablePowerUp::Cancel() {
    AbstractPowerUp::Cancel();
    ChangeInputsToTiles();
}

void AbstractTouchablePowerUp::OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer&) {
    selectedBoardPiece = boardPiece;
}

bool AbstractTouchablePowerUp::IsValidBoardPiece(Match3BoardPiece* boardPiece) {
    // CanBeHit also turns down a cell without a tile.
    return boardPiece && !boardPiece->IsEmpty() && CanBeHit(boardPiece->Tile());
}

bool AbstractTouchablePowerUp::CanBeHit(const DefaultTile* tile) {
    return tile && !tile->IsMoving() && tile->IsDestructible() && !tile->IsDestroying();
}

void AbstractTouchablePowerUp::ChangeInputsToBoard() {
    // Removing the handler first keeps a repeated call from registering it twice, which would
    // handle one tap two times.
    ChangeInputsToTiles();
    dragHold = AbstractTileInput::HoldDrag();
    AbstractTileInput::OnTapGestureRecognized.Add(this, &AbstractTouchablePowerUp::HandleOnTapGestureRecognized);
}

void AbstractTouchablePowerUp::ChangeInputsToTiles() {
    dragHold = {};
    AbstractTileInput::OnTapGestureRecognized.Remove(this, &AbstractTouchablePowerUp::HandleOnTapGestureRecognized);
}

void AbstractTouchablePowerUp::HandleOnTapGestureRecognized(const Engine::Pointer& eventData) {
    // After one accepted tap, further ones are ignored until a derived class sets
    // selectedBoardPiece back to null.
    if (!canSelectMultipleBoardPieces && selectedBoardPiece) return;
    if (Match3BoardGameLogic::Instance()->IsReshuffling()) return;
    const auto* input = dynamic_cast<TileSwitchInput*>(AbstractTileInput::Instance());
    // With another kind of input the cell stays null, and the check below rejects it.
    Match3BoardPiece* cell =
        input ? input->GetBoardPieceAt({eventData->position.x, eventData->position.y, 0}) : nullptr;
    if (!IsValidBoardPiece(cell)) return;
    // Set before the virtual call, so that overrides can clear it again to let the player tap
    // anew.
    selectedBoardPiece = cell;
    Debug::Log("SelectedBoardPiece: ", cell);
    OnNewBoardPieceSelected(cell, eventData);
}

void AbstractTouchablePowerUp::HandleFinishUsePowerUp() {
    // The end goes through the controller, which is given the id rather than this object.
    if (auto* controller = ControllerManager::Instance()->GetController<PowerUpsController>())
        controller->FinishPowerUp(id);
}

}  // namespace Gemvale::Core::PowerUps
