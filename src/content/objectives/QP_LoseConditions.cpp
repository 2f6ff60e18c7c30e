/*
 * Sets the number of moves from the level's tuned values before the base class initialises.
 */
#include "content/objectives/QP_LoseConditions.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "engine/register/Register.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(QP_MoveLoseCondition)
REGISTER_CLASS(QP_TimeLoseCondition)

void QP_MoveLoseCondition::InitComponent() {
    const auto* board = GetInParents<BoardData>();
    // A condition with no board above it is tuned like one on the first board.
    if (!board || !board->IsLaterBoard()) {
        constexpr int most = 1'000'000;  // the table may come from outside
        const int moves =
            TweaksSystemPellwynExtensions::GetLoadedLevelIntValue(TweaksSystem::Instance(), "Moves", int(MaxMoves));
        // A tuned value of -5 becomes 0.
        MaxMoves = float(std::clamp(moves, 0, most));
    }
    MoveLoseCondition::InitComponent();
}
