#include "elements/camera/BoardCameraController.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(BoardCameraController)

namespace {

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
    if (initialized) return;
    if (auto* stability = StabilityChecker::Instance()) {
        stability->OnStableBoard.Add(this, &BoardCameraController::HandleOnStableBoard);
    }
}

void BoardCameraController::OnDestroy() {
    if (StabilityChecker::IsInstanceValid()) {
        StabilityChecker::Instance()->OnStableBoard.Remove(this, &BoardCameraController::HandleOnStableBoard);
    }
    AbstractController::OnDestroy();
}

void BoardCameraController::HandleOnStableBoard() {
    BoardData* board =
        Match3BoardGameLogic::IsInstanceValid() ? Match3BoardGameLogic::Instance()->CurrentBoardData() : nullptr;
    if (!board) return;
    // The rows that were cleared right below the band that has already scrolled away.
    int row = board->FirstEmptyRow;
    while (row < board->BottomRow() && IsRowCleared(*board, row + 1)) row++;
    board->FirstEmptyRow = row;
    board->SetBottomRow(row + board->NumVisibleRows);
}

}  // namespace Gemvale::Core::Utils
