/*
 * Drives a board with test moves while testIt is on. Updates add up the frame time, and when it
 * reaches timeToTry, a batch of moves of the chosen kind is tried. The game logic, the move finder
 * and the board are looked up on first use and kept. The update asks for the board before it moves
 * anything, which also fills gameLogic for the moves that follow.
 */
#include "devtools/players/TileSwitchTest.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Time.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"
#include "matching/moves/PossibleMatchesController.h"

namespace Gemvale::Core {

REGISTER_ENUM(TileSwitchTest::TestType, .As("Gemvale.Core.TileSwitchTest+TestType"))
REGISTER_CLASS(TileSwitchTest::SwitchPosition, .As("Gemvale.Core.TileSwitchTest+SwitchPosition"))
REGISTER_CLASS(TileSwitchTest)

Match3BoardGameLogic* TileSwitchTest::GameLogic() {
    if (!gameLogic) gameLogic = Match3BoardGameLogic::Instance();
    return gameLogic;
}

PossibleMatchesController* TileSwitchTest::Moves() {
    if (!possibleMatchesController) {
        if (auto* controllers = ControllerManager::Instance()) {
            possibleMatchesController = controllers->GetController<PossibleMatchesController>();
        }
    }
    return possibleMatchesController;
}

BoardData* TileSwitchTest::CurrentBoardData() {
    if (!boardData && GameLogic()) boardData = gameLogic->CurrentBoardData();
    return boardData;
}

bool TileSwitchTest::IsStableBoard() const {
    return StabilityChecker::Instance()->IsStable();
}

void TileSwitchTest::OnUpdate() {
    if (!testIt || !CurrentBoardData()) return;
    time += Engine::Time::Delta();
    if (time < timeToTry) return;
    // The excess is dropped: with a limit of 0.5, a try at 0.52 seconds starts the next count from
    // 0, not from 0.02.
    time = 0;
    for (int i = 0; i < numMovesPerTry; i++) {
        if (IsSmart()) TrySmartMove();
        if (IsDumb()) TryDumbMove();
        if (IsCustom()) TryCustomMoves();
    }
}

void TileSwitchTest::TrySmartMove() {
    // Unlike the other kinds, this one gives up its try unless the board is stable. Moves() also
    // fills possibleMatchesController, which is used directly below.
    if (!IsStableBoard() || !Moves()) return;
    const auto move = possibleMatchesController->GetBestPossibleMatch();
    if (move && move->tile) gameLogic->TryToMoveTile(move->tile, move->tileMovement);
}

void TileSwitchTest::TryDumbMove() {
    const BoardData* board = CurrentBoardData();
    if (!board) return;
    const Match3BoardPiece* cell =
        board->At(Engine::Random::Int(0, board->NumRows()), Engine::Random::Int(0, board->NumColumns()));
    if (cell && cell->Tile()) gameLogic->TryToMoveTile(cell->Tile(), TileMoveDirection(Engine::Random::Int(0, 4)));
}

void TileSwitchTest::TryCustomMoves() {
    for (const SwitchPosition& one : switchPositions) {
        // Here x is the column and y the row: {3, 1} is row 1, column 3.
        const Match3BoardPiece* cell = boardData->At(int(one.tilePosition.y), int(one.tilePosition.x));
        if (cell && cell->Tile()) gameLogic->TryToMoveTile(cell->Tile(), one.direction);
    }
    // Keeps the list from starting again when the next interval is up.
    testIt = false;
}

}  // namespace Gemvale::Core
