#include "content/objectives/QP_LoseConditions.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/level/LevelData.h"
#include "engine/register/Register.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(QP_MoveLoseCondition)
REGISTER_CLASS(QP_TimeLoseCondition)

void QP_MoveLoseCondition::InitComponent() {
    if (!IsOfLaterBoard()) {
        constexpr int most = 1'000'000;  // the table may come from outside
        const int moves =
            TweaksSystemPellwynExtensions::GetLoadedLevelIntValue(TweaksSystem::Instance(), "Moves", int(MaxMoves));
        MaxMoves = float(std::clamp(moves, 0, most));
    }
    MoveLoseCondition::InitComponent();
}

bool QP_MoveLoseCondition::IsOfLaterBoard() const {
    const auto* board = GetInParents<BoardData>();
    const auto* level = GetInParents<LevelData>();
    return board && level && level->BoardDatas().front() != board;
}
