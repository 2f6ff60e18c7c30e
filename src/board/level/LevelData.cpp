/*
 * Keeps the boards of a level and finds the limit that belongs to the level as a whole. The boards
 * are gathered from the children on first use and then kept in a list, which AddBoardData extends.
 * InitComponent looks for the level-wide limit first and then initialises the boards.
 */
#include "board/level/LevelData.h"

#include <algorithm>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(LevelData)

void LevelData::InitComponent() {
    globalLoseCondition = SearchGlobalLoseCondition();
    for (const auto& board : BoardDatas()) {
        if (board) board->InitComponent();
    }
}

const std::vector<Engine::Ref<BoardData>>& LevelData::BoardDatas() const {
    // The flag, and not an empty list, tells whether the search was done, so a level without
    // boards isn't searched again.
    if (!boardsLookedUp) {
        for (BoardData* board : GetAllInChildren<BoardData>(true)) boardDatas.push_back(board);
        boardsLookedUp = true;
    }
    return boardDatas;
}

void LevelData::AddBoardData(BoardData* boardData) {
    // Fills the list before the board becomes a child. Otherwise a later first lookup could find
    // it among the children and list it a second time.
    BoardDatas();
    boardData->Host()->SetParent(Host());
    boardDatas.push_back(boardData);
}

bool LevelData::IsMultiboard() const {
    return !BoardDatas().empty();
}

std::string LevelData::GetLevelType() const {
    std::vector<std::string> goals;
    for (const auto& board : BoardDatas()) {
        AbstractWinCondition* goal = board ? board->WinCondition() : nullptr;
        goals.push_back(goal ? goal->GetWinString() : "");
    }
    // One board gives its goal as it is, such as a; two boards give [a],[b]. A board without a
    // goal still takes its place, as [].
    if (goals.size() == 1) return goals.front();
    std::string all;
    for (const std::string& goal : goals) all += (all.empty() ? "[" : ",[") + goal + "]";
    return all;
}

AbstractLoseCondition* LevelData::GlobalLoseCondition() const {
    return globalLoseCondition;
}

AbstractLoseCondition* LevelData::SearchGlobalLoseCondition() const {
    for (AbstractLoseCondition* limit : GetAllInChildren<AbstractLoseCondition>()) {
        const bool isOfBoard = std::any_of(BoardDatas().begin(), BoardDatas().end(), [limit](const auto& board) {
            return board && board->LoseCondition() == limit;
        });
        // A limit that no board claims as its own is the level's. The first such one wins.
        if (!isOfBoard) return limit;
    }
    return nullptr;
}

Data::LoseConditionSet* LevelData::LoseConditionsSet() const {
    return loseConditionsSet;
}
void LevelData::SetLoseConditionsSet(Data::LoseConditionSet* value) {
    loseConditionsSet = value;
}

void LevelData::SetAutoGenerateRandom(bool value) {
    for (const auto& board : BoardDatas()) {
        if (Match3BoardRenderer* renderer = board ? board->BoardRenderer() : nullptr)
            renderer->autoGenerateRandom = value;
    }
}

}  // namespace Gemvale::Core::Data
