/*
 * Turns a cell into its row and column, and finds the cell or its tile again on a given board.
 */
#include "board/grid/BoardCoordRef.h"

#include "board/grid/BoardData.h"
#include "core/UseFramework.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"

// Level files write them short.
REGISTER_CLASS(BoardCoordRef, .Named("row", "r").Named("col", "c").OlderName("r", "row").OlderName("c", "col"))
REGISTER_CLASS(BoardCoordRefPriority)

BoardCoordRef::BoardCoordRef(const Match3BoardPiece* piece) {
    // Without a cell, row and col keep their default of 0, which can't be told from the cell at
    // row 0, column 0.
    if (!piece) return;
    const BoardCoord place = piece->BoardCoord();
    row = place.row;
    col = place.col;
}

Match3BoardPiece* BoardCoordRef::GetMatch3BoardPiece(const BoardData* boardData) const {
    return boardData ? boardData->At(row, col) : nullptr;
}

DefaultTile* BoardCoordRef::GetTile(const BoardData* boardData) const {
    const Match3BoardPiece* piece = GetMatch3BoardPiece(boardData);
    return piece ? piece->Tile() : nullptr;
}
