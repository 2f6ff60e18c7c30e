#include "matching/MultiboardController.h"

#include "board/grid/BoardData.h"
#include "board/level/LevelData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "matching/finder/MatchesUndoer.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(MultiboardController)

void MultiboardController::Configure(LevelData* level) {
    levelData = level;
    gameLogic = Match3BoardGameLogic::Instance();
}

bool MultiboardController::HasNextBoard() const {
    return levelData && currentBoardIndex + 1 < int(levelData->BoardDatas().size());
}

BoardData* MultiboardController::GetNextBoardData() {
    return HasNextBoard() ? static_cast<BoardData*>(levelData->BoardDatas()[++currentBoardIndex]) : nullptr;
}

bool MultiboardController::IsFirstBoard() const {
    return levelData && !levelData->BoardDatas().empty() && currentBoardData == levelData->BoardDatas().front();
}

void MultiboardController::DisabledUnusedBoards() {
    if (!levelData) return;
    for (const auto& board : levelData->BoardDatas()) {
        if (board && board != currentBoardData) board->Host()->SetActive(false);
    }
}

// The camera stands still: it is the level that moves.
void MultiboardController::ShowPreview(Engine::Action OnFinish) {
    Engine::StartRoutine(this, Preview(OnFinish));
}

Engine::Routine MultiboardController::Preview(Engine::Action OnFinish) {
    const auto& boards = levelData->BoardDatas();
    Engine::Vector3 offset{0, 0, 0};
    if (boards.size() > 1) offset = boards.back()->Host()->Position() - boards.front()->Host()->Position();
    const Engine::Vector3 start = levelData->Host()->Position();
    levelData->Host()->SetPosition(start - offset);
    co_await Engine::Seconds(1);
    Engine::MoveWorld(levelData->Host(), start, 2).OnComplete(OnFinish);
    co_await Engine::NextFrame();
}

void MultiboardController::ShowNextBoard(Engine::Callback<BoardData*> OnFinish) {
    Engine::StartRoutine(this, NextBoard(std::move(OnFinish)));
}

Engine::Routine MultiboardController::NextBoard(Engine::Callback<BoardData*> OnFinish) {
    if (currentBoardData) co_await StopCurrentBoard();
    co_await Engine::NextFrame();

    const Engine::Ref<BoardData> last = currentBoardData;
    currentBoardData = GetNextBoardData();
    if (IsFirstBoard()) {
        co_await StartFirstBoardView(currentBoardData);
    } else {
        co_await ChangeBoardView(last, currentBoardData);
    }
    co_await Engine::NextFrame();

    DisabledUnusedBoards();
    OnFinish(currentBoardData);
}

Engine::Routine MultiboardController::StopCurrentBoard() {
    if (applyExtraActionWhenChangeBoard && gameLogic->HasWinExtraActions()) {
        const auto finished = std::make_shared<bool>(false);
        gameLogic->ExecuteWinExtraAction([finished] { *finished = true; });
        co_await Engine::NextFrame();
        co_await Engine::Until([finished] { return *finished; });
    }
    co_await WaitForStopBoard();
}

Engine::Routine MultiboardController::WaitForStopBoard() {
    // What still moves or goes off when the board leaves would never end. It may only have come to rest between two
    // matches.
    do {
        co_await Engine::Until([this] { return gameLogic->CanFinishBoard(); });
        co_await Engine::Seconds(timeToChangeBoard);
    } while (!gameLogic->CanFinishBoard());
    co_await Engine::NextFrame();
}

Engine::Routine MultiboardController::StartFirstBoardView(Engine::Ref<BoardData> boardData) {
    gameLogic->ShowHideBoard(boardData, true);
    co_await Engine::NextFrame();
}

Engine::Routine MultiboardController::ChangeBoardView(Engine::Ref<BoardData> lastBoardData,
                                                      Engine::Ref<BoardData> currentBoard) {
    if (!lastBoardData || !currentBoard) co_return;
    gameLogic->ShowHideBoard(currentBoard, true);
    if (gameLogic->MatchesUndoer) gameLogic->MatchesUndoer->UndoMatchesAhead(currentBoard);
    const Engine::Vector3 offset = currentBoard->Host()->Position() - lastBoardData->Host()->Position();
    const Engine::Vector3 end = levelData->Host()->Position() - offset;
    co_await Engine::Seconds(1);
    co_await Engine::MoveWorld(levelData->Host(), end, 1);
}

}  // namespace Gemvale::Core::Controller
