/*
 * Runs a level from load to end and passes its progress on as events of its own: score, remaining
 * moves, win and loss. OnStart may first choose a chapter and level, then starts the routine that
 * loads and begins the game through Match3BoardGameLogic. The end events are hooked up in
 * OnEnable, but the move event belongs to the limit of a board and can be hooked up only once the
 * game has started. Remaining moves are read from that limit, while the score is kept here.
 */
#include "board/level/GameManager.h"

#include "board/conditions/DropTileWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/LevelManager.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "engine/drawing/Window.h"
#include "engine/register/Register.h"

namespace Gemvale::Core {

REGISTER_CLASS(GameManager)

void GameManager::OnCreate() {
    Singleton::OnCreate();
    Engine::Window::SetTargetFrameRate(300);
}

void GameManager::OnEnable() {
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Instance();
    logic->OnWinFinished.Add(this, &GameManager::HandleOnWinFinished);
    logic->OnLoseFinished.Add(this, &GameManager::HandleOnLoseFinished);
}

void GameManager::OnDisable() {
    Match3BoardGameLogic* logic = Match3BoardGameLogic::Existing();
    // The logic may already be gone, as when the scene closes, and then there is nothing left to
    // unhook from.
    if (!logic) return;
    logic->OnWinFinished.Remove(this, &GameManager::HandleOnWinFinished);
    logic->OnLoseFinished.Remove(this, &GameManager::HandleOnLoseFinished);
    if (AbstractLoseCondition* limit = logic->CurrentLoseCondition()) {
        limit->OnNewMove.Remove(this, &GameManager::HandleOnNewMove);
    }
}

void GameManager::OnStart() {
    RegisterSounds();
    // Both numbers must be set; with one still at -1 the LevelManager keeps its own choice.
    if (TestLevel && currentLevel != -1 && currentChapter != -1) {
        LevelManager::Instance()->SetCurrentChapter(currentChapter);
        LevelManager::Instance()->SetCurrentLevel(currentLevel);
    }
    Engine::StartRoutine(this, StartLevel());
}

Engine::Routine GameManager::StartLevel() {
    const Engine::Ref<Match3BoardGameLogic> logic = Match3BoardGameLogic::Instance();
    logic->LoadLevel();
    logic->StartGame();
    co_await Engine::NextFrame();
    // The logic is looked at again because it may have been destroyed during the frame that was
    // waited for.
    AbstractLoseCondition* limit = logic ? logic->CurrentLoseCondition() : nullptr;
    if (limit) limit->OnNewMove.Add(this, &GameManager::HandleOnNewMove);
}

void GameManager::HandleOnNewMove() {
    OnRemainingMovesChanged(GetRemainingMoves());
}

void GameManager::HandleOnWinFinished() {
    Debug::Log("[GameManager] OnWinFinished ");
    OnGameOverWin();
}

void GameManager::HandleOnLoseFinished() {
    Debug::Log("[GameManager] OnLoseFinished ");
    OnGameOverLose();
}

void GameManager::AddScore(float points) {
    currentScore += points;
    OnScoreUpdated(currentScore);
}

int GameManager::CalculateStars(float score) {
    // Adds one star for each threshold reached: 12000 points pass 5000 and 10000 but not 20000,
    // which gives 1 + 1 + 0 = 2. A score equal to a threshold counts.
    return (score >= STARS_LEVEL_1) + (score >= STARS_LEVEL_2) + (score >= STARS_LEVEL_3);
}

int GameManager::GetTotalDropTiles() {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    const auto* drops = goal ? Engine::As<DropTileWinCondition>(goal) : nullptr;
    return drops ? int(drops->MinDrops) : -1;
}

int GameManager::GetCurrentTotalRescuePet() {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    return goal ? goal->GetObjectivesLeft() : 0;
}

int GameManager::GetRemainingMoves() {
    AbstractLoseCondition* limit = Match3BoardGameLogic::Instance()->CurrentLoseCondition();
    const auto* moves = limit ? Engine::As<MoveLoseCondition>(limit) : nullptr;
    // A limit of another kind, or none, gives -1, which OnRemainingMovesChanged then passes on as
    // well.
    return moves ? moves->MovesLeft() : -1;
}

void GameManager::RetryLevel() {
    Debug::Log("-------------");
}

}  // namespace Gemvale::Core
