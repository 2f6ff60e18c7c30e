/*
 * Plays boards through an automatic tile mover and ends each try by changing the objectives or
 * pressing buttons. State and board changes pick a routine, and Follow puts it in place of the one
 * before. currentFlowIdx steps through the preset's endings over successive tries and goes back to
 * 0 when a board is to be won. The config has to be set before enabling if the cheats are to be
 * shown, since OnEnable alone reads that flag.
 */
#include "devtools/automation/UIAutomationGamePlayer.h"

#include "board/conditions/AbstractWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "devtools/automation/BotHand.h"
#include "devtools/overlay/GameCheatsController.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "flow/popups/level/ItemUnlockedPopup.h"
#include "flow/popups/level/SoftLosePopup.h"
#include "flow/scenes/level/GameCongratulationPanel.h"
#include "flow/scenes/level/GameFSM.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(UIAutomationGamePlayer)

using Engine::Seconds;

namespace {
// Given to both the goal and the moves, so that neither ends a board during its play time.
constexpr int OutOfReach = 9999;
}

void UIAutomationGamePlayer::SetConfig(const UIAutomationConfig& config) {
    addGameCheats = config.gameCheats;
    playtestTimeSeconds = config.playTestTimeSeconds;
    loseObjective = config.loseObjective;
    endGameFlow = config.endGameFlow;
}

void UIAutomationGamePlayer::SetWinObjective(AbstractWinCondition* wc, int objective) {
    if (!wc) return;
    wc->SetObjective(objective);
    // Checked at once, so that a lowered objective counts without waiting for another move.
    wc->CheckWin();
}

void UIAutomationGamePlayer::SetLoseObjective(AbstractLoseCondition* lc, int objective) {
    // Kept for any kind of condition, because OnRestartGame hands the number out again.
    movesGiven = objective;
    if (auto* moves = Engine::As<MoveLoseCondition>(lc)) moves->SetMovesLeft(objective);
}

void UIAutomationGamePlayer::OnEnable() {
    if (const GameFSM* game = GameFSM::Instance()) {
        game->fsm->OnStateChanged.Add(this, &UIAutomationGamePlayer::OnStateChanged);
        // The machine may have entered its state before this was enabled, so the current state is
        // handled as if it had just come. It waits a frame because OnStateChanged needs logic and
        // aiPlayer, which are set further down. A real change before then stops it through
        // stateCoroutine.
        stateCoroutine = MonoBehaviorExtensions::DoOnNextFrame(this, [this, machine = game->fsm] {
            if (machine) OnStateChanged(machine, nullptr, machine->currentState);
        });
    }
    logic = Engine::FindFirst<Match3BoardGameLogic>();
    if (logic) {
        logic->OnChangeBoard.Add(this, &UIAutomationGamePlayer::OnChangeBoard);
        logic->OnRestartGame.Add(this, &UIAutomationGamePlayer::OnRestartGame);
        // The mover needs no input, and a board only ends when it rests.
        logic->OnWinBoard.Add(this, [this](BoardData*) { aiPlayer->SetEnabled(false); });
        logic->OnLosePending.Add(this, [this] { aiPlayer->SetEnabled(false); });
    }
    aiPlayer = Host()->GetOrAdd<Gemvale::Core::TileSwitchTest>();
    aiPlayer->SetEnabled(false);
    aiPlayer->testType = Gemvale::Core::TileSwitchTest::TestType::SMART;
    aiPlayer->testIt = true;
    if (addGameCheats) ToggleGameCheats();
}

// Takes back each subscription of OnEnable; without that, enabling again would hear every event
// twice.
void UIAutomationGamePlayer::OnDisable() {
    stateCoroutine.Stop();
    if (const GameFSM* game = GameFSM::Instance()) game->fsm->OnStateChanged.RemoveAll(this);
    if (logic) {
        logic->OnChangeBoard.RemoveAll(this);
        logic->OnRestartGame.RemoveAll(this);
        logic->OnWinBoard.RemoveAll(this);
        logic->OnLosePending.RemoveAll(this);
    }
    if (aiPlayer) aiPlayer->SetEnabled(false);
}

void UIAutomationGamePlayer::ToggleGameCheats() {
    if (!logic) return Engine::Log::Error("There isn't Match3BoardGameLogic in the scene. Can't add Game Cheats");
    if (auto* overlay = GameCheatsController::Toggle()) overlay->SetCheckStabilityChecker(true);
}

void UIAutomationGamePlayer::Follow(Engine::Routine routine) {
    stateCoroutine.Stop();
    stateCoroutine = Engine::StartRoutine(this, std::move(routine));
}

// Heard before the state is entered.
void UIAutomationGamePlayer::OnStateChanged(FSM* machine, FSM::StateI*, FSM::StateI* state) {
    stateCoroutine.Stop();
    // The mover rests in every state until PlayBoard has set the objectives and turns it on.
    aiPlayer->SetEnabled(false);
    const GameFSM* game = machine->Get<GameFSM>();
    if (state == &game->stateRunning) Follow(PlayBoard(true));
    if (state == &game->stateWin) Follow(CollectWin());
    if (state == &game->stateLose) Follow(AnswerLoss());
}

void UIAutomationGamePlayer::OnChangeBoard(BoardData* previous, BoardData* current) {
    // The same board again must not start its play time anew.
    if (previous != current) Follow(PlayBoard(false));
}

// The bought moves are set right after this, in place of the bot's.
void UIAutomationGamePlayer::OnRestartGame() {
    // movesGiven is read after the frame has passed, so a number that PlayBoard has set meanwhile
    // is the one used.
    MonoBehaviorExtensions::DoOnNextFrame(this, [this] {
        if (logic) SetLoseObjective(logic->CurrentLoseCondition(), movesGiven);
    });
}

// Endings are for normal progression only, and not while the next level is 1. With two endings the
// indices 0 and 1 pass and 2 does not, so the third try is won.
bool UIAutomationGamePlayer::HasEndingLeft() const {
    Savegame& player = Savegame::Current();
    return player.CurrentGameContext() == Savegame::GameContext::NormalProgression && player.GetNextLevel() != 1 &&
           currentFlowIdx < std::ssize(endGameFlow);
}

// The endings belong to a level's first board: who has won that one wins the level.
Engine::Routine UIAutomationGamePlayer::PlayBoard(bool isFirstBoard) {
    if (!logic) co_return;
    // Held as references, since the conditions must still be reachable after the waits below.
    const Engine::Ref goal = logic->CurrentWinCondition();
    const Engine::Ref limit = logic->CurrentLoseCondition();
    SetWinObjective(goal, OutOfReach);
    SetLoseObjective(limit, OutOfReach);
    aiPlayer->SetEnabled(true);
    co_await Seconds(float(playtestTimeSeconds));
    co_await Engine::Until([this] { return logic->IsReady(); });

    if (!isFirstBoard || !HasEndingLeft()) {
        // The next level begins with the first ending again. A list of Retry and Lose leaves the
        // first try, loses the second and wins the third, which resets the index here.
        currentFlowIdx = 0;
        // The moves come before the goal, because setting the goal to 0 checks for the win at once
        // and the moves left should be in place by then.
        SetLoseObjective(limit, loseObjective);
        SetWinObjective(goal, 0);
        co_return;
    }
    // Counted first: when no life is at stake, the pause menu ends the try without asking again.
    currentEndGameFlow = endGameFlow[currentFlowIdx++];
    if (currentEndGameFlow == EndGameFlow::Retry) {
        co_await LeaveByPauseMenu();
    } else {
        // The mover is still on and uses up this last move. SoftLose and Lose are the same up to
        // here and part only in AnswerLoss.
        SetLoseObjective(limit, 1);
    }
}

Engine::Routine UIAutomationGamePlayer::LeaveByPauseMenu() {
    if (!BotHand::Release(GameFSM::Instance()->gameUI, "BtnPause")) co_return;
    co_await Seconds(1);
    if (!BotHand::ReleaseInFrontPopup("ButtonExit")) co_return;
    co_await Seconds(1);
    // This one answers the question whether to leave. It may not be asked, so the result is
    // ignored.
    BotHand::ReleaseInFrontPopup("ButtonExit");
}

Engine::Routine UIAutomationGamePlayer::CollectWin() {
    co_await Seconds(5);
    const auto* panel = Engine::FindFirst<GameCongratulationPanel>();
    if (!panel || !BotHand::ReleaseIn(panel->Host())) co_return;
    co_await Seconds(5);
    const Engine::Ref unlocked = Engine::FindFirst<ItemUnlockedPopup>();
    if (!unlocked) co_return;
    co_await Seconds(1);
    // Looked at again after the wait, as the popup may have gone by itself.
    if (unlocked) unlocked->OnPopupPanelButtonClick("close");
}

Engine::Routine UIAutomationGamePlayer::AnswerLoss() {
    // The state change is heard before the state is entered, so the reason is read a little later.
    co_await Seconds(0.5f);
    const auto reason = GameFSM::Instance()->stateLose.loseReason;
    if (reason == GameFSMStateLoseReason::ExplicitQuit) co_return;
    co_await Seconds(1.5f);
    if (reason == GameFSMStateLoseReason::EndOfMoves) {
        if (currentEndGameFlow == EndGameFlow::SoftLose) {
            if (const auto* offer = Engine::FindFirst<SoftLosePopup>()) BotHand::ReleaseIn(offer->buttonContinue);
            co_return;
        }
        // Refuses the offer of more moves first; the other reasons go straight on to the play
        // button.
        if (!BotHand::ReleaseInFrontPopup("ButtonClose")) co_return;
        co_await Seconds(2);
    }
    BotHand::ReleaseInFrontPopup("ButtonPlay");
}
