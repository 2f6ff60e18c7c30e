/*
 * Keeps a level's move limit: InitComponent fills the counter from MaxMoves, NewMove takes one off
 * and reports the loss when none is left. A second way to lose goes through
 * HandleOnNotMatchesFound, which looks at the rows of the board and not at the moves.
 */
#include "board/conditions/MoveLoseCondition.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(AbstractMoveLoseCondition)
REGISTER_CLASS(MoveLoseCondition)
REGISTER_CLASS(RescueLoseCondition)

void AbstractMoveLoseCondition::InitComponent() {
    movesLeft = int(MaxMoves);
}

bool AbstractMoveLoseCondition::Check() {
    // With CheckMoves off the moves are still counted down, but running out is no loss.
    return CheckMoves && movesLeft <= 0;
}

void AbstractMoveLoseCondition::NewMove() {
    movesLeft = std::max(movesLeft - 1, 0);
    AbstractLoseCondition::NewMove();
    if (Check()) RaiseOnLoseChecked();
}

void AbstractMoveLoseCondition::UpdateCondition(int condition) {
    AbstractLoseCondition::UpdateCondition(condition);
    movesLeft = condition;
    MaxMoves = float(condition);
}

void AbstractMoveLoseCondition::DoWin() {
    Pause(true);
}

std::string AbstractMoveLoseCondition::GetLoseCondTypeDescription() {
    return Engine::Format("Max Moves {0}", MaxMoves);
}
int AbstractMoveLoseCondition::GetLoseCondLeft() {
    return movesLeft;
}

void AbstractMoveLoseCondition::InitWith(AbstractLoseCondition* other) {
    AbstractLoseCondition::InitWith(other);
    const auto* source = dynamic_cast<AbstractMoveLoseCondition*>(other);
    if (!source) return;
    // movesLeft isn't copied; InitComponent sets it from this limit.
    MaxMoves = source->MaxMoves;
    CheckMoves = source->CheckMoves;
}

void AbstractMoveLoseCondition::HandleOnNotMatchesFound() {
    if (paused || !Match3BoardGameLogic::IsInstanceValid()) return;
    auto* logic = Match3BoardGameLogic::Instance();
    const BoardData* board = logic->CurrentBoardData();
    // Rows count from 0: on a board of 12 rows the loss waits until BottomRow() is 11.
    if (!board || board->BottomRow() < board->NumRows() - 1) return;
    // Signed off before the report, so this handler doesn't report the loss a second time.
    logic->OnNotMatchesFound.Remove(this, &AbstractMoveLoseCondition::HandleOnNotMatchesFound);
    RaiseOnLoseChecked();
}

void RescueLoseCondition::DoWin() {
    AbstractMoveLoseCondition::DoWin();
    Debug::Log("[RescueLoseCondition] Win!!");
}

}  // namespace Gemvale::Core::Data::Condition
