/*
 * Runs an endless loop that waits, picks a possible match and enlarges its tiles for a moment.
 * Input, pause, board and reshuffle events all come down to StartHintLogic or StopHintLogic, and
 * starting stops first, so a single loop runs with its wait at zero. PossibleMatchesController
 * supplies the move, and lastHintMatch remembers the tiles so that a hint cut short can still be
 * undone.
 */
#include "matching/moves/HintsController.h"

#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/moves/PossibleMatchesController.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(HintsController)

void HintsController::InitializeController() {
    // The guard keeps the handlers from being added a second time, while the wait starts anew on
    // each call.
    if (!initialized) SubscribeEvents();
    StartHintLogic();
}

void HintsController::Clean() {
    UnsubscriveEvents();
}

void HintsController::SubscribeEvents() {
    // These events are static and don't belong to a board, so a handler left on them would outlast
    // this controller. Each Add here needs its Remove in UnsubscriveEvents.
    AbstractTileInput::OnGestureRecognized.Add(this, &HintsController::HandleOnGestureRecognized);
    AbstractTileInput::OnInputStateChanged.Add(this, &HintsController::Enable);
    // Detected comes before the wait of a reshuffle and Finished after its out step, so no hint
    // shows tiles that are about to change places.
    BoardShuffleController::OnBoardShuffleDetected.Add(this, &HintsController::StopHintLogic);
    BoardShuffleController::OnBoardShuffleFinished.Add(this, &HintsController::StartHintLogic);
    auto* logic = Match3BoardGameLogic::Instance();
    if (!logic) return;
    logic->OnWinFinished.Add(this, &HintsController::StopHintLogic);
    logic->OnLoseFinished.Add(this, &HintsController::StopHintLogic);
    logic->OnRestartGame.Add(this, &HintsController::StartHintLogic);
    logic->OnGamePaused.Add(this, &HintsController::HandleOnGamePaused);
    logic->OnWinBoard.Add(this, &HintsController::HandleOnWinBoard);
    logic->OnStartBoard.Add(this, &HintsController::HandleOnStartBoard);
}

void HintsController::UnsubscriveEvents() {
    AbstractTileInput::OnGestureRecognized.Remove(this, &HintsController::HandleOnGestureRecognized);
    AbstractTileInput::OnInputStateChanged.Remove(this, &HintsController::Enable);
    BoardShuffleController::OnBoardShuffleDetected.Remove(this, &HintsController::StopHintLogic);
    BoardShuffleController::OnBoardShuffleFinished.Remove(this, &HintsController::StartHintLogic);
    auto* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    logic->OnWinFinished.Remove(this, &HintsController::StopHintLogic);
    logic->OnLoseFinished.Remove(this, &HintsController::StopHintLogic);
    logic->OnRestartGame.Remove(this, &HintsController::StartHintLogic);
    logic->OnGamePaused.Remove(this, &HintsController::HandleOnGamePaused);
    logic->OnWinBoard.Remove(this, &HintsController::HandleOnWinBoard);
    logic->OnStartBoard.Remove(this, &HintsController::HandleOnStartBoard);
}

void HintsController::HandleOnGestureRecognized(AbstractTileInput* /*tileInput*/) {
    // A gesture counts as activity: it ends a hint on show and sets the wait back to its full
    // length.
    StartHintLogic();
}
void HintsController::HandleOnGamePaused(bool pause) {
    Enable(!pause);
}
void HintsController::HandleOnWinBoard(BoardData* /*board*/) {
    StopHintLogic();
}
void HintsController::HandleOnStartBoard(BoardData* /*board*/) {
    StartHintLogic();
}

void HintsController::Enable(bool enable) {
    if (enable) {
        StartHintLogic();
    } else {
        StopHintLogic();
    }
}

void HintsController::StartHintLogic() {
    // Without this the previous loop would go on beside the new one, with its handle lost.
    StopHintLogic();
    showHintLogicCoroutine = Engine::StartRoutine(this, HintLogic());
}

void HintsController::StopHintLogic() {
    if (activateLogging) Debug::Log("[HintsController] StopHintLogic");
    // The outer loop is stopped first, so it can't start another step while the others are being
    // stopped. The handles are left empty, which makes a repeated stop harmless.
    for (Engine::RoutineHandle* routine : {&showHintLogicCoroutine, &waitForShowHintLogic, &showVisualHintLogic}) {
        std::exchange(*routine, {}).Stop();
    }
    // A stopped ShowVisualHintLogic doesn't reach its own StopVisualHint, so the tiles are set
    // back here.
    StopLastHintShowing();
}

void HintsController::StopLastHintShowing() {
    if (lastHintMatch) StopVisualHint(lastHintMatch);
}

Engine::Routine HintsController::HintLogic() {
    if (activateLogging) Debug::Log("[HintsController] HintLogic");
    while (true) {
        waitForShowHintLogic = Engine::StartRoutine(this, WaitForShowHintLogic());
        co_await waitForShowHintLogic;
        PlayHintShowing();
        // The next wait runs while the hint is still on show, so timeToShowHint has to stay longer
        // than hintDuration. With 20 and 1, a hint begun at second 20 ends at 21, and the next
        // comes at about 40 or later.
        co_await Engine::NextFrame();
    }
}

Engine::Routine HintsController::WaitForShowHintLogic() {
    // The conditions are passed in turn and not tested again, so a board that is busy when the
    // time is up only delays the hint.
    co_await Engine::Seconds(timeToShowHint);
    co_await Engine::Until([] { return StabilityChecker::Instance()->IsStable(); });
    co_await Engine::Until([] { return !Match3BoardGameLogic::Instance()->IsCheckingStableBoard(); });
    co_await Engine::Until([] { return !Match3BoardGameLogic::Instance()->IsReshuffling(); });
    // The wait may have begun while a popup held the board; it begins anew when that goes.
    co_await Engine::Until(
        [] { return !AbstractTileInput::IsInstanceValid() || AbstractTileInput::Instance()->IsEnabled(); });
}

void HintsController::PlayHintShowing() {
    if (const auto match = SelectMatchDataForHint()) {
        showVisualHintLogic = Engine::StartRoutine(this, ShowVisualHintLogic(match));
    } else {
        // The loop isn't ended by this; it tries again after another full wait.
        Debug::LogError("POSSIBLE MATCH NOT FOUND!!");
    }
}

std::shared_ptr<MatchData> HintsController::SelectMatchDataForHint() {
    // Each of the getters below searches the board again, so the hint fits its present state. A
    // missing controller, the mode NONE or a board without moves gives null.
    auto* possibleMatches = ControllerManager::Instance()->GetController<PossibleMatchesController>();
    if (!possibleMatches) return nullptr;
    std::shared_ptr<PossibleMatchData> move;
    switch (matchSelectionMode) {
        case MatchSelectionMode::FIRST:
            move = possibleMatches->GetFirstPossibleMatch();
            break;
        case MatchSelectionMode::RANDOM:
            move = possibleMatches->GetRandomPossibleMatch();
            break;
        case MatchSelectionMode::BEST:
            move = possibleMatches->GetBestPossibleMatch();
            break;
        case MatchSelectionMode::NONE:
            break;
    }
    return move ? move->GetBestMatch() : nullptr;
}

Engine::Routine HintsController::ShowVisualHintLogic(std::shared_ptr<MatchData> match) {
    // Stored before the tiles change, so that StopHintLogic can undo the hint at any point of the
    // wait.
    lastHintMatch = match;
    PlayVisualHint(match);
    co_await Engine::Seconds(hintDuration);
    StopVisualHint(match);
}

void HintsController::PlayVisualHint(const std::shared_ptr<MatchData>& match) {
    for (const auto& tile : match->tiles) {
        // Grows from the present scale, 1 to 1.2, while StopVisualHint sets a fixed 1; calling
        // that one again for a hint already over therefore changes nothing more.
        if (tile) tile->Host()->SetLocalScale(tile->Host()->LocalScale() * 1.2f);
    }
}

void HintsController::StopVisualHint(const std::shared_ptr<MatchData>& match) {
    for (const auto& tile : match->tiles) {
        if (tile) tile->Host()->SetLocalScale(1);
    }
}

}  // namespace Gemvale::Core::Finder
