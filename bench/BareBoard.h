/*
 * Builds a board of empty cells by hand, links them and makes the board the current one, so that
 * board code can run without a level. Tiles are then put into its cells one by one, and the caller
 * chooses which.
 */
#pragma once

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/DefaultBoardPiece.h"
#include "elements/DefaultTile.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "matching/ControllerManager.h"

namespace Gemvale::Core {

// A board of empty cells, with no level around it.
inline BoardData* MakeBareBoard(int rows, int columns) {
    Engine::SceneObject* object = Engine::NewObject("Board");
    auto* board = object->AddComponent<BoardData>();
    object->AddComponent<Match3BoardRenderer>();
    board->SetProvider(object->AddComponent<BoardDataProvider>());
    board->SetNumRows(rows);
    board->SetNumColumns(columns);
    board->CreateGrid();
    for (int row = 0; row < rows; row++) {
        for (int column = 0; column < columns; column++) {
            auto* cell = Engine::NewObject("Cell", object)->AddComponent<DefaultBoardPiece>();
            cell->InitComponent(false);
            cell->GravityIndex = row;
            board->Set(row, column, cell);
            // Rows count downwards while y grows upwards: row 2, column 3 lies at (3, -2, 0).
            cell->SetLocalPosition({column, -row, 0});
        }
    }
    board->SetBottomRow(rows - 1);
    // A pass of its own, so that all cells are in the grid before the first one is linked.
    board->ApplyActionToAll([](Match3BoardPiece* cell) { cell->UpdateLinks(); });
    Match3BoardGameLogic::Instance()->SetCurrentBoardData(board);
    return board;
}

inline void Put(BoardData* board, int row, int column, DefaultTile* tile) {
    tile->InitComponent(false);
    // The cell must hold the tile first, as the next call places whatever tile the cell has.
    board->At(row, column)->Tile(tile);
    board->At(row, column)->ResetTilePosition();
}

}  // namespace Gemvale::Core
