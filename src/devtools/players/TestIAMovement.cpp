/*
 * Runs a list of authored moves one after another at the press of a key. Each entry first waits in
 * its own way, then looks up its cell and asks the game logic for the swap. An entry whose cell or
 * tile is missing is passed over.
 */
#include "devtools/players/TestIAMovement.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/input/Input.h"

namespace Gemvale::Core {

REGISTER_ENUM(TestIAMovement::DelayType, .As("Gemvale.Core.TestIAMovement+DelayType"))
REGISTER_CLASS(TestIAMovement::IAMovementType, .As("Gemvale.Core.TestIAMovement+IAMovementType"))
REGISTER_CLASS(TestIAMovement)

void TestIAMovement::OnUpdate() {
    if (Engine::Input::KeyPressed(Engine::Key::Y)) Engine::StartRoutine(this, ExecuteMovesSequence());
}

Engine::Routine TestIAMovement::ExecuteMovesSequence() {
    // A copy, because the list may change while the routine is suspended in a wait, which would
    // upset the loop.
    const std::vector<IAMovementType> moves = movementsToExecute;
    for (const IAMovementType& move : moves) co_await ExecuteSingleMove(move);
}

Engine::Routine TestIAMovement::ExecuteSingleMove(IAMovementType move) {
    switch (move.delayType) {
        case DelayType::NONE:
            break;
        case DelayType::TIME:
            co_await Engine::Seconds{move.timeBeforeMove};
            break;
        case DelayType::NEXT_FRAME:
            co_await Engine::EndOfFrame{};
            break;
        case DelayType::NEXT_FIXED_UPDATE:
            co_await Engine::NextFixedStep{};
            break;
    }
    // Looked up after the wait, so that the move meets the board of that moment. The row is in x:
    // {2, 5} is row 2, column 5.
    auto* logic = Match3BoardGameLogic::Instance();
    const BoardData* board = logic ? logic->CurrentBoardData() : nullptr;
    const Match3BoardPiece* cell = board ? board->At(int(move.tileToMove.x), int(move.tileToMove.y)) : nullptr;
    if (cell && cell->Tile()) logic->TryToMoveTile(cell->Tile(), move.direction);
}

}  // namespace Gemvale::Core
