/*
 * Looks for a possible move when the board comes to rest and, if there is none, exchanges tiles
 * until there is one or the passes run out, which ends the game as lost. Board events and
 * ForceReshuffle lead into StartCheck, which keeps a single CheckBoardLogic routine; that routine
 * waits, decides, and runs Reshuffle or Fail. Reshuffle calls ReshuffleBoard between an in step
 * and an out step that subclasses can animate. The flags paused and isBoardReshuffling turn new
 * checks away, and shuffles carries the start and end cell of each tile from step to step.
 */
#include "matching/moves/BoardShuffleController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/LockChecker.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "matching/moves/PossibleMatchesController.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(BoardShuffleController)

namespace {

// A scene that can't tell is not reshuffled.
bool HasPossibleMatches() {
    // Each call searches the board anew, so the answer takes in the exchanges made since the last
    // one.
    PossibleMatchesController* possibleMatches = ControllerManager::Find<PossibleMatchesController>();
    return !possibleMatches || possibleMatches->HasPossibleMatches();
}

}  // namespace

// When it looks at the board.

void BoardShuffleController::OnStart() {
    logic = Match3BoardGameLogic::Instance();
    if (!logic) return;
    if (!logic->IsReady()) {
        // BoardReshuffleEnabled is asked only once the logic is ready; until then
        // HandleOnInitialized takes over the subscription.
        logic->OnInitialized.Add(this, &BoardShuffleController::HandleOnInitialized);
    } else if (logic->BoardReshuffleEnabled()) {
        ListenToStableBoard(true);
        CheckBoard();  // it may have come to rest already
    }
    // Subscribed even if reshuffling is disabled for this board, since the next board may enable
    // it.
    logic->OnChangeBoard.Add(this, &BoardShuffleController::HandleOnChangeBoard);
    logic->OnRestartGame.Add(this, &BoardShuffleController::HandleOnRestartGame);
    logic->OnLosePending.Add(this, &BoardShuffleController::HandleOnLosePending);
    logic->OnWinBoard.Add(this, &BoardShuffleController::HandleOnWinBoard);
}

void BoardShuffleController::OnDestroy() {
    AbstractController::OnDestroy();
    // Comes before the null test because this subscription belongs to StabilityChecker, not to
    // logic.
    ListenToStableBoard(false);
    if (!logic) return;
    logic->OnInitialized.Remove(this, &BoardShuffleController::HandleOnInitialized);
    logic->OnChangeBoard.Remove(this, &BoardShuffleController::HandleOnChangeBoard);
    logic->OnRestartGame.Remove(this, &BoardShuffleController::HandleOnRestartGame);
    logic->OnLosePending.Remove(this, &BoardShuffleController::HandleOnLosePending);
    logic->OnWinBoard.Remove(this, &BoardShuffleController::HandleOnWinBoard);
}

void BoardShuffleController::ListenToStableBoard(bool listen) {
    // The flag keeps CheckBoard subscribed at most once, however often HandleOnChangeBoard asks
    // for it. It changes only together with the event, so a call without a StabilityChecker leaves
    // both as they were.
    if (registeredStableBoard == listen || !StabilityChecker::IsInstanceValid()) return;
    registeredStableBoard = listen;
    auto& onStableBoard = StabilityChecker::Instance()->OnStableBoard;
    if (listen) {
        onStableBoard.Add(this, &BoardShuffleController::CheckBoard);
    } else {
        onStableBoard.Remove(this, &BoardShuffleController::CheckBoard);
    }
}

void BoardShuffleController::HandleOnInitialized() {
    if (logic->BoardReshuffleEnabled()) ListenToStableBoard(true);
}

void BoardShuffleController::HandleOnChangeBoard(BoardData* /*previousBoard*/, BoardData* /*currentBoard*/) {
    const bool enabled = logic->BoardReshuffleEnabled();
    // A new board also lifts a pause left by a win or a loss on the previous one, provided that it
    // allows reshuffling.
    ListenToStableBoard(enabled);
    Pause(!enabled);
}

// The board may have been at rest, without a move, since before the loss: nobody will report it again.
void BoardShuffleController::HandleOnRestartGame() {
    if (!logic->BoardReshuffleEnabled()) return;
    // Must come before CheckBoard, because StartCheck returns at once while paused is set.
    paused = false;
    CheckBoard();
}

void BoardShuffleController::HandleOnLosePending() {
    Pause(true);
}
void BoardShuffleController::HandleOnWinBoard(BoardData* /*board*/) {
    Pause(true);
}

// Pausing also breaks off a check or reshuffle under way. Lifting the pause starts nothing by
// itself: the next stable board or a direct call does.
void BoardShuffleController::Pause(bool value) {
    paused = value;
    if (value) StopCheckBoardLogic();
}

void BoardShuffleController::CheckBoard() {
    if (activateLogging) Debug::Log("[BoardShuffleController] CheckBoard");
    StartCheck(false, {});
}

void BoardShuffleController::ForceReshuffle(Engine::Callback<bool, const ShuffleList&> onFinishReshuffle) {
    StartCheck(true, std::move(onFinishReshuffle));
}

void BoardShuffleController::StartCheck(bool forced, Engine::Callback<bool, const ShuffleList&> onFinishReshuffle) {
    // A request that arrives during a reshuffle or a pause is dropped, not queued, and its
    // callback isn't called.
    if (isBoardReshuffling || paused) return;
    if (!logic) logic = Match3BoardGameLogic::Instance();
    // The newest request replaces a check that is still waiting, so two of them can't decide about
    // the same board.
    checkBoardLogicCoroutine.Stop();
    checkBoardLogicCoroutine = Engine::StartRoutine(this, CheckBoardLogic(forced, std::move(onFinishReshuffle)));
}

void BoardShuffleController::StopCheckBoardLogic() {
    std::exchange(checkBoardLogicCoroutine, {}).Stop();
    std::exchange(waitForReshuffleCoroutine, {}).Stop();
    // The stopped routine would have cleared this at its end; left set, it would make StartCheck
    // refuse every later check.
    isBoardReshuffling = false;
    // The flag is exchanged so that a second stop doesn't start the out step twice. The list goes
    // by value, because a later Reshuffle clears shuffles while ShowTilesAgain may still be
    // waiting.
    if (std::exchange(areTilesHidden, false)) Engine::StartRoutine(this, ShowTilesAgain(shuffles));
}

// A reshuffle was broken off between its two halves; without the second one its tiles would stay out of sight.
Engine::Routine BoardShuffleController::ShowTilesAgain(ShuffleList hidden) {
    // StopCheckBoardLogic leaves the in step running, so the out step waits for its end here.
    co_await inCourutine;
    co_await OutCoroutine(hidden);
}

// The check.

Engine::Routine BoardShuffleController::CheckBoardLogic(bool forced,
                                                        Engine::Callback<bool, const ShuffleList&> onFinishReshuffle) {
    // isBoardReshuffling is still false during this step, so further CheckBoard calls restart the
    // routine and a burst of them ends in one check.
    co_await Engine::NextFixedStep();
    if (activateLogging) Debug::LogError("[BoardShuffleController] Checking Board");
    // Tiles can be at rest while some still go off, and nobody reports the end of that if nothing falls then.
    while (!forced && !logic->IsGameOver() && !logic->CanFinishBoard()) {
        // The loop tests again after the short pause, since something may have begun to go off in
        // the meantime. A game that is over also ends the wait, and NeedsReshuffle then declines.
        co_await Engine::Until([this] { return logic->IsGameOver() || logic->CanFinishBoard(); });
        co_await Engine::Seconds(0.1f);
    }
    if (forced || NeedsReshuffle()) {
        // Set only after NeedsReshuffle, which itself requires it to be false.
        isBoardReshuffling = true;
        // This holds for a forced reshuffle too: with too few tiles of each kind it ends in Fail,
        // and onFinishReshuffle isn't called.
        if (CanHavePossibleMatches()) {
            co_await Reshuffle(forced, onFinishReshuffle);
        } else {
            if (activateLogging) Debug::Log("[BoardShuffleController] Can't has possible matches.");
            waitForReshuffleCoroutine = Engine::StartRoutine(this, WaitForReshuffle());
            co_await waitForReshuffleCoroutine;
            Fail();
        }
        // Cleared before Check, so that a CheckBoard call coming out of it isn't turned away by
        // StartCheck.
        isBoardReshuffling = false;
        if (auto* stability = StabilityChecker::Existing()) stability->Check();
        co_await Engine::NextFrame();
    }
    if (activateLogging) Debug::Log("[BoardShuffleController] Board Safe");
    co_await Engine::NextFrame();
}

bool BoardShuffleController::NeedsReshuffle() {
    // The tests on the state of the game come first, so the board search in HasPossibleMatches is
    // run only if they all pass.
    return logic && !logic->IsGameOver() && !logic->IsCheckingStableBoard() && !logic->CheckAnyTilePendingAction() &&
           !isBoardReshuffling && !HasPossibleMatches() && !LockChecker::Instance()->IsLocked();
}

// Whether any kind of tile is there often enough for a match.
bool BoardShuffleController::CanHavePossibleMatches() const {
    const BoardData* board = logic->CurrentBoardData();
    const auto* counter = board ? board->ProbabilisticBoardController() : nullptr;
    // Without a counter or a finder the answer is no, which sends CheckBoardLogic to Fail.
    if (!counter || !logic->MatchesFinder) return false;
    const auto& counts = counter->TileColorCount();
    // With MinTiles at 3, counts of 2, 2 and 3 give true, while 2, 2 and 2 give false, however the
    // tiles are arranged.
    return std::any_of(counts.begin(), counts.end(),
                       [this](const auto& entry) { return entry.second >= logic->MatchesFinder->MinTiles(); });
}

Engine::Routine BoardShuffleController::Reshuffle(bool forced,
                                                  Engine::Callback<bool, const ShuffleList&> onFinishReshuffle) {
    if (activateLogging) Debug::LogError("[BoardShuffleController] NO MATCHES FOUND! Reshuffing");
    shuffles.clear();
    logic->CurrentBoardData()->ApplyActionToAll([this](Match3BoardPiece* piece) {
        DefaultTile* tile = piece ? piece->Tile() : nullptr;
        if (!tile || !tile->CanBeMovedOnReshuffle()) return;
        // The final cell stays null until ReshuffleBoard finds the tile in a cell it changed;
        // until then IsShuffled is false.
        shuffles.push_back(std::make_shared<ShuffleInfo>(ShuffleInfo{tile, piece, nullptr}));
    });
    OnBoardShuffleStarted();
    OnBoardShuffleDetected();

    waitForReshuffleCoroutine = Engine::StartRoutine(this, WaitForReshuffle());
    // The handle is a member so that StopCheckBoardLogic can stop this wait as well as the routine
    // around it.
    co_await waitForReshuffleCoroutine;

    OnBoardShuffleIn(shuffles);
    // Set before the in step starts and cleared before the out step does, so that a stop anywhere
    // between them runs ShowTilesAgain.
    areTilesHidden = true;
    inCourutine = Engine::StartRoutine(this, InCoroutine(shuffles));
    co_await inCourutine;
    // Tiles change cells only after the in step has ended, and the out step then gets the list
    // with the final cells filled in.
    const bool success = ReshuffleBoard(false, forced);
    co_await Engine::EndOfFrame();
    if (activateLogging) Debug::Log("[BoardShuffleController] OnBoardShuffleFinished");
    OnBoardShuffleOut(shuffles);
    areTilesHidden = false;
    outCourutine = Engine::StartRoutine(this, OutCoroutine(shuffles));
    co_await outCourutine;

    OnBoardShuffleFinished();
    // The callback hears the result before Fail ends the game, and OnBoardShuffleFinished comes
    // before both.
    onFinishReshuffle(success, shuffles);
    if (!success) Fail();
    if (activateLogging) Debug::Log("[BoardShuffleController] Succes in reshuffle = ", success);
}

void BoardShuffleController::Fail() {
    ReshuffleFailedAction();
    OnBoardShuffleFailed();
}

// Overrides can put another outcome in place of the lost game; Fail raises OnBoardShuffleFailed
// after it either way.
void BoardShuffleController::ReshuffleFailedAction() {
    logic->FinishGame(false);
}

Engine::Routine BoardShuffleController::WaitForReshuffle() {
    // The conditions are passed one after the other and not tested again. Since CheckBoardLogic
    // also waits here before Fail, pauseNextReshuffle holds back a loss as well as a reshuffle.
    co_await Engine::Seconds(timeToNextReshuffle);
    co_await Engine::Until([] { return StabilityChecker::Instance()->IsStable(); });
    co_await Engine::Until([this] { return !pauseNextReshuffle; });
    co_await Engine::NextFrame();
}

Engine::Routine BoardShuffleController::InCoroutine(ShuffleList /*shuffles*/) {
    // One frame stands in for an animation; Reshuffle goes on when this routine ends, so an
    // override sets the length of the step.
    co_await Engine::NextFrame();
}
Engine::Routine BoardShuffleController::OutCoroutine(ShuffleList /*shuffles*/) {
    co_await Engine::NextFrame();
}

void BoardShuffleController::ExecuteChangeAnimation(const ShuffleList& changed) {
    for (const auto& info : changed) {
        // Tiles that have no final cell, or ended where they began, are left alone.
        if (info->IsShuffled()) info->tile->SetIsMoving(true);
    }
}

bool BoardShuffleController::IsAnyTileMoving() const {
    // The list comes from the latest RearrangeTiles pass and may hold tiles that are gone by now,
    // hence the null test.
    return std::any_of(potentialTilesMoving.begin(), potentialTilesMoving.end(),
                       [](const auto& tile) { return tile && tile->IsMoving(); });
}

// The rearrangement.

bool BoardShuffleController::ReshuffleBoard(bool immediate, bool forced) {
    BoardPieceList cells;
    if (const BoardData* board = BoardData::Current())
        board->ApplyActionToAll([&](Match3BoardPiece* piece) { cells.push_back(piece); });
    return ReshuffleBoard(cells, immediate, forced);
}

bool BoardShuffleController::ReshuffleBoard(const BoardPieceList& boardPieces, bool immediate, bool forced) {
    // The public overloads can be called before OnStart has set logic.
    if (!logic) logic = Match3BoardGameLogic::Instance();
    BoardPieceList changed;
    bool hasMatches = false;
    bool hasPossibleMatches = false;
    int passes = 0;
    // Another pass follows while there is no move or a match lies ready on the board. If pass 1
    // leaves a match and pass 2 leaves a move without one, the loop ends with passes at 2.
    while (passes < maxReshuffleTires && (!hasPossibleMatches || hasMatches)) {
        if (activateLogging) Debug::LogError("[BoardShuffleController] Iteration = ", passes);
        const BoardPieceList moved = RearrangeTiles(boardPieces, immediate, forced);
        changed.insert(changed.end(), moved.begin(), moved.end());
        hasPossibleMatches = HasPossibleMatches();
        hasMatches = logic->MatchesFinder && logic->MatchesFinder->FindMatches();
        passes++;
    }
    if (passes >= maxReshuffleTires) {
        Debug::LogError("[BoardShuffleController] REACHED MAX RESHUFFLE TRIES. hasMatches = ", hasMatches,
                        ". hasPossibleMatches = ", hasPossibleMatches);
    }

    for (const auto& cell : changed) {
        // Looks up the tile that is in the cell after all passes. If a tile went from A to B and
        // then to C, only C still holds it, so C becomes its final cell; cells listed twice give
        // the same answer.
        const auto info = std::find_if(shuffles.begin(), shuffles.end(),
                                       [&](const auto& one) { return cell->Tile() && one->tile == cell->Tile(); });
        if (info != shuffles.end()) (*info)->finalBoardPiece = cell;
    }
    // Only the move counts for the result, not whether a match is left on the board.
    return hasPossibleMatches;
}

bool BoardShuffleController::IsValidPieceToShuffle(Match3BoardPiece* piece, bool /*forced*/) {
    return piece && piece->Tile() && piece->Tile()->CanBeMovedOnReshuffle();
}

BoardPieceList BoardShuffleController::RearrangeTiles(const BoardPieceList& boardPieces, bool immediate, bool forced) {
    if (activateLogging) Debug::Log("[BoardShuffleController] ReshuffleBoard");
    BoardPieceList cells;
    // The list may hold null pieces and cells without a tile, which the filter takes out, so the
    // shuffles below can rely on a tile in each cell.
    for (const auto& piece : boardPieces) {
        if (IsValidPieceToShuffle(piece, forced)) cells.push_back(piece);
    }
    potentialTilesMoving = VZ3Utils::GetTilesFromBoardPieces(cells);
    switch (shuffleMode) {
        case ShuffleMode::Random:
            return ShuffleRandom(cells, immediate);
        case ShuffleMode::RemovingMatches:
            return ShuffleRemovingMatches(cells, immediate, forced);
        case ShuffleMode::None:
            // Nothing moves in this mode, so the passes of ReshuffleBoard only look at the board
            // as it is.
            break;
    }
    return {};
}

BoardPieceList BoardShuffleController::ShuffleRandom(const BoardPieceList& cells, bool immediate) {
    BoardPieceList moved;
    // The last cell of a shrinking range is exchanged with a drawn one: with 4 cells count runs 4,
    // 3, 2, so cells 3, 2 and 1 take their turn. Fewer than 2 cells give no exchange.
    for (int count = int(cells.size()); count >= 2; count--) {
        const auto& one = cells[Engine::Random::Int(0, count)];
        const auto& other = cells[count - 1];
        logic->CurrentBoardData()->SwitchTiles(one, other, immediate);
        moved.push_back(one);
        moved.push_back(other);
    }
    return moved;
}

// Exchanges pairs, each so that its first tile comes to no match, until there is a move.
BoardPieceList BoardShuffleController::ShuffleRemovingMatches(BoardPieceList cells, bool immediate, bool forced) {
    BoardPieceList moved;
    // Each round takes at least one cell out, so the loop ends. Of five cells, A may pair with D
    // and B with E, which leaves C alone. A forced shuffle goes through them all, as it doesn't
    // stop at the first move found.
    while (cells.size() > 1 && (forced || !HasPossibleMatches())) {
        const auto cell = cells.front();
        cells.erase(cells.begin());
        DefaultTile* tile = cell->Tile();
        if (!tile) continue;
        if (activateLogging) {
            Debug::Log("===== Try to change ", cell, "Color = ", tile->TileColor());
        }
        Match3BoardPiece* partner = ChoosePartner(tile, cells);
        if (!partner) continue;
        // Taken out too, so that a cell is exchanged at most once in a pass.
        std::erase(cells, Engine::Ref<Match3BoardPiece>(partner));
        moved.push_back(cell);
        moved.push_back(partner);
        if (activateLogging) {
            Debug::Log("===== Changed ", cell, "(", tile->TileColor(), ") <-> ", partner, "(",
                       partner->Tile()->TileColor(), ")");
        }
        logic->CurrentBoardData()->SwitchTiles(cell, partner, immediate);
    }
    return moved;
}

BoardPieceList BoardShuffleController::GetBoardPiecesThatMoveInWithoutMatch(DefaultTile* tile, BoardPieceList cells) {
    // Tests the tiles of the cells against the one place of this tile; ChoosePartner asks the
    // reverse, in which of the cells this tile would match.
    std::erase_if(cells, [tile](const auto& cell) {
        return !cell || !cell->Tile() || !VZ3Utils::GetMatchingBoardPieces(cell->Tile(), {tile->BoardPiece()}).empty();
    });
    return cells;
}

Match3BoardPiece* BoardShuffleController::ChoosePartner(DefaultTile* tile, BoardPieceList cells) const {
    // Exchanging two tiles of one color would leave the colors on the board as they were.
    std::erase_if(cells,
                  [tile](const auto& cell) { return !cell->Tile() || cell->Tile()->TileColor() == tile->TileColor(); });
    if (activateLogging) VZ3Utils::LogBoardPieces("--- Removed same color:", cells);
    // Only the way of this tile is tested. The partner's tile may still make a match where it
    // arrives, which ReshuffleBoard then finds and answers with another pass.
    const BoardPieceList matching = VZ3Utils::GetMatchingBoardPieces(tile, cells);
    std::erase_if(
        cells, [&](const auto& cell) { return std::find(matching.begin(), matching.end(), cell) != matching.end(); });
    if (activateLogging) VZ3Utils::LogBoardPieces("--- Removed matching tiles:", cells);
    return VZ3Utils::GetRandomElement(cells);
}

}  // namespace Gemvale::Core::Finder
