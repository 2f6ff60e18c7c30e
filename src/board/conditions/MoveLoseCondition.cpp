#include "board/conditions/MoveLoseCondition.h"

#include <algorithm>

#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(MoveLoseCondition)
REGISTER_CLASS(RescueLoseCondition)

void MoveLoseCondition::InitComponent() {
    movesLeft = int(MaxMoves);
}

bool MoveLoseCondition::Check() {
    return CheckMoves && movesLeft <= 0;
}

void MoveLoseCondition::NewMove() {
    movesLeft = std::max(movesLeft - 1, 0);
    AbstractLoseCondition::NewMove();
    if (Check()) RaiseOnLoseChecked();
}

void MoveLoseCondition::UpdateCondition(int condition) {
    AbstractLoseCondition::UpdateCondition(condition);
    movesLeft = condition;
    MaxMoves = float(condition);
}

void MoveLoseCondition::DoWin() {
    Pause(true);
}

std::string MoveLoseCondition::GetLoseCondTypeDescription() {
    return Engine::Format("Max Moves {0}", MaxMoves);
}
int MoveLoseCondition::GetLoseCondLeft() {
    return movesLeft;
}

}  // namespace Gemvale::Core::Data::Condition
