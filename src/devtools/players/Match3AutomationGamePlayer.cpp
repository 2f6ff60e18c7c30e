#include "devtools/players/Match3AutomationGamePlayer.h"

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/DestroyTileWinCondition.h"
#include "board/conditions/DropTileWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "devtools/overlay/GameCheatsController.h"
#include "devtools/players/Match3IAPlayer.h"
#include "elements/DefaultTile.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(Match3AutomationGamePlayer)

namespace {

constexpr int endless = 9999;
constexpr int movesForBonus = 15;

template <class Number>
void SetCounted(AbstractWinCondition* goal, Number& wanted, Number& counted, int objective) {
    Debug::Log("setting win condition ", objective);
    wanted = Number(objective);
    if (objective != 0) return;
    counted = 0;
    goal->isCompleted = true;
    goal->CheckWin();
}

}  // namespace

void Match3AutomationGamePlayer::OnEnable() {
    aiPlayer = Host()->GetOrAdd<Match3IAPlayer>();
    aiPlayer->SetEnabled(false);
    logic = Engine::FindFirst<Match3BoardGameLogic>();
    if (!logic) return Debug::LogError("There isn't Match3BoardGameLogic in the scene. Can't add Game Cheats");
    GameCheatsController::Toggle();
    logic->OnStartGame.Add(this, &Match3AutomationGamePlayer::Match3BoardGameLogicOnOnStartGame);
    logic->OnWinFinished.Add(this, &Match3AutomationGamePlayer::Match3BoardGameLogicOnOnWinFinished);
}

void Match3AutomationGamePlayer::OnDisable() {
    if (!logic) return;
    logic->OnStartGame.RemoveAll(this);
    logic->OnWinFinished.RemoveAll(this);
}

void Match3AutomationGamePlayer::Match3BoardGameLogicOnOnStartGame() {
    stateCoroutine.Stop();
    stateCoroutine = Engine::StartRoutine(this, StateRunningWinCoroutine());
}

void Match3AutomationGamePlayer::Match3BoardGameLogicOnOnWinFinished() {
    stateCoroutine.Stop();
}

Engine::Routine Match3AutomationGamePlayer::StateRunningWinCoroutine() {
    const Engine::Ref<AbstractWinCondition> goal = logic->CurrentWinCondition();
    const Engine::Ref<AbstractLoseCondition> limit = logic->CurrentLoseCondition();
    SetWinObjective(goal, endless);
    SetLoseObjective(limit, endless);
    aiPlayer->SetEnabled(true);
    aiPlayer->OnGameStarted();
    co_await Engine::Seconds{float(playtestTimeSeconds)};
    SetWinObjective(goal, 0);
    // A swap that is still under way would cost one of them.
    do {
        SetLoseObjective(limit, movesForBonus);
        co_await Engine::NextFrame();
    } while (goal && goal->isCompleted && goal == logic->CurrentWinCondition() && !logic->IsGameOver());
}

void Match3AutomationGamePlayer::SetWinObjective(AbstractWinCondition* goal, int objective) {
    if (auto* destroy = Engine::As<DestroyTileWinCondition>(goal)) {
        SetCounted(goal, destroy->MinTiles, destroy->CurrentTiles, objective);
    } else if (auto* drop = Engine::As<DropTileWinCondition>(goal)) {
        SetCounted(goal, drop->MinDrops, drop->CurrentDrops, objective);
    } else if (auto* combined = Engine::As<CombinedWinCondition>(goal)) {
        for (const auto& part : combined->Conditions()) SetWinObjective(part, objective);
    }
}

void Match3AutomationGamePlayer::SetLoseObjective(AbstractLoseCondition* limit, int objective) {
    if (auto* moves = Engine::As<MoveLoseCondition>(limit)) moves->SetMovesLeft(objective);
}

}  // namespace Gemvale::Core::Utils
