/*
 * Moves the board's visible window down past cleared rows. Each time the board comes to rest, the
 * handler fetches the current board anew, counts on from its first empty row and writes back that
 * row and the bottom one. The end of a camera scroll only refreshes the board pointer.
 */
#include "elements/BoardCameraController.h"

#include "board/BoardData.h"
#include "board/Match3BoardGameLogic.h"
#include "board/StabilityChecker.h"
#include "elements/CameraSize.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(BoardCameraController)

namespace {

// Null when there is no game logic, which callers have to test for.
BoardData* CurrentBoard() {
    return Match3BoardGameLogic::IsInstanceValid() ? Match3BoardGameLogic::Instance()->CurrentBoardData() : nullptr;
}

// Every column has a cell, and none of them a tile.
bool IsRowCleared(const BoardData& board, int row) {
    for (int column = 0; column < board.NumColumns(); column++) {
        const Match3BoardPiece* piece = board.At(row, column);
        if (!piece || piece->Tile()) return false;
    }
    return true;
}

}  // namespace

void BoardCameraController::InitializeController() {
    maskAnchor = Engine::FindByTag(TAG_GAME_CAMERA);
    if (initialized) return;
    if (auto* stability = StabilityChecker::Instance()) {
        stability->OnStableBoard.Add(this, &BoardCameraController::HandleOnStableBoard);
    }
    CameraSize::OnFinishCameraScroll.Add(this, &BoardCameraController::HandleOnFinishCameraScroll);
}

void BoardCameraController::OnDestroy() {
    // Asked first, as the checker may already be gone at teardown.
    if (StabilityChecker::IsInstanceValid()) {
        StabilityChecker::Instance()->OnStableBoard.Remove(this, &BoardCameraController::HandleOnStableBoard);
    }
    CameraSize::OnFinishCameraScroll.Remove(this, &BoardCameraController::HandleOnFinishCameraScroll);
    AbstractController::OnDestroy();
}

void BoardCameraController::HandleOnStableBoard() {
    boardData = CurrentBoard();
    if (!boardData) return;
    // The rows that were cleared right below the band that has already scrolled away.
    int row = boardData->FirstEmptyRow;
    while (row < boardData->BottomRow() && IsRowCleared(*boardData, row + 1)) row++;
    // With FirstEmptyRow 2, rows 3 and 4 cleared and a tile in row 5, row stops at 4; with 9
    // visible rows the bottom becomes 13. The search ends at the old bottom row.
    boardData->FirstEmptyRow = row;
    boardData->SetBottomRow(row + boardData->NumVisibleRows);
}

void BoardCameraController::HandleOnFinishCameraScroll() { boardData = CurrentBoard(); }

}  // namespace Gemvale::Core::Utils
