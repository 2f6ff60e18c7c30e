/*
 * Runs two routines side by side: one sends out bursts of move attempts at random intervals, the
 * other watches how long ago matches were last destroyed. Every destruction event refreshes a
 * shared timestamp. When that grows too old, the watching routine stops the moving one, waits, and
 * starts it again through the same entry point that a new game uses. While play has to stop, both
 * only check again every two seconds.
 */
#include "devtools/players/Match3IAPlayer.h"

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/Time.h"
#include "engine/system/Random.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "matching/finder/MatchesFinderByTiles.h"
#include "matching/moves/PossibleMatchesController.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(Match3IAPlayer)

namespace {
bool InputIsOn() {
    return AbstractTileInput::IsInstanceValid() && AbstractTileInput::Instance()->IsEnabled();
}
}  // namespace

void Match3IAPlayer::OnCreate() {
    // The event is static and outlives the component, so OnDestroy has to take the handler off
    // again.
    AbstractMatchesFinder::OnDestroyLastFoundMatches.Add(this, &Match3IAPlayer::OnDestroyLastFoundMatches);
    gameLogic = Match3BoardGameLogic::Instance();
    if (gameLogic && Enabled()) gameLogic->OnStartGame.Add(this, &Match3IAPlayer::OnGameStarted);
}

void Match3IAPlayer::OnStart() {
    // Does not wait for OnStartGame, which may have been raised before the component subscribed.
    OnGameStarted();
}

void Match3IAPlayer::OnDestroy() {
    if (gameLogic) gameLogic->OnStartGame.Remove(this, &Match3IAPlayer::OnGameStarted);
    AbstractMatchesFinder::OnDestroyLastFoundMatches.Remove(this, &Match3IAPlayer::OnDestroyLastFoundMatches);
}

void Match3IAPlayer::OnDestroyLastFoundMatches() {
    lastTimeMatchFound = Engine::Time::Now();
}

void Match3IAPlayer::OnGameStarted() {
    if (!gameLogic) gameLogic = Match3BoardGameLogic::Instance();
    if (auto* controllers = ControllerManager::Instance()) {
        possibleMatchesController = controllers->GetController<PossibleMatchesController>();
    }
    gameStarted = true;
    lastTimeMatchFound = Engine::Time::Now();
    // Started again, it goes on with the loops that it has.
    if (!Host()->ActiveInHierarchy()) return;
    // After a break this is called from inside the watchdog, which is still running, so only the
    // stopped moveLoop is started anew.
    if (!watchdog.IsRunning()) watchdog = Engine::StartRoutine(this, CheckTimeElapsedSinceLastMatchFound());
    if (!moveLoop.IsRunning()) moveLoop = Engine::StartRoutine(this, UpdateAI());
}

bool Match3IAPlayer::MustStopUpdate() const {
    return !gameLogic || gameLogic->IsGameOver() || !gameStarted || !InputIsOn() || !Enabled();
}

Engine::Routine Match3IAPlayer::UpdateAI() {
    Debug::LogWarning("[RandomAIPlayer] Started AI Player...");
    while (true) {
        if (MustStopUpdate()) {
            co_await Engine::Seconds{2};
            continue;
        }
        for (int i = 0; i < maxSimultaneousMoves; i++) Engine::StartRoutine(this, FindAndDoMove());
        co_await Engine::Seconds{Engine::Random::Float(delayBetweenEachMove, maxDelayBetweenMoves)};
    }
}

Engine::Routine Match3IAPlayer::CheckTimeElapsedSinceLastMatchFound() {
    while (true) {
        if (MustStopUpdate()) {
            co_await Engine::Seconds{2};
            continue;
        }
        // Checked about once a second: with a limit of 4, a break begins some 4 to 5 seconds after
        // the last destruction. OnGameStarted then renews the timestamp, so the new moves get the
        // full 4 seconds again.
        if (Engine::Time::Now() - lastTimeMatchFound >= tryTimeUntilDecideNoMatchMade) {
            Debug::LogWarning("[RandomAIPlayer] No more matches destroyed for too long! Taking a break...");
            moveLoop.Stop();
            co_await Engine::Seconds{waitTimeBeforeNextRetry};
            OnGameStarted();
        }
        co_await Engine::Seconds{1};
    }
}

Engine::Routine Match3IAPlayer::FindAndDoMove() {
    const bool hasMove = possibleMatchesController && possibleMatchesController->HasPossibleMatches();
    std::shared_ptr<PossibleMatchData> move;
    Engine::Ref<Match3BoardPiece> cell;
    // By default only known matches are played, and without one the attempt does nothing. With
    // both flags false, a random cell is the fallback when no match is known; with both true,
    // neither branch runs and no move is made.
    if (hasMove && !useOnlyRandomMoves) {
        move = possibleMatchesController->GetFirstPossibleMatch();
        if (move && move->tile) cell = move->tile->BoardPiece();
    } else if (!useOnlyPossibleMoves) {
        cell = GetRandomBoardPiece();
    }
    DefaultTile* tile = cell ? cell->Tile() : nullptr;
    if (tile && tile->IsUserMoveable() && !tile->IsMoving()) {
        if (move) {
            TryPossibleMatchMove(*move);
            co_return;
        }
        if (!useOnlyPossibleMoves && TryRandomMoveAround(cell)) co_return;
    }
    co_await Engine::NextFrame{};
}

// Tries the swap first. If there is no target, input is off or the swap is refused, a combo tile
// is destroyed in place instead and the result is true; other tiles give false. gameLogic is used
// unchecked, since UpdateAI starts attempts only after MustStopUpdate has found it set.
bool Match3IAPlayer::TryPossibleMatchMove(const PossibleMatchData& move) {
    DefaultTile* tile = move.tile;
    if (!tile) return false;
    Match3BoardPiece* source = tile->BoardPiece();
    Match3BoardPiece* target = source ? GetBoardPieceInDirection(source, move.tileMovement) : nullptr;
    if (target && InputIsOn() && gameLogic->TryToMoveTile(source, target)) return true;
    if (!dynamic_cast<ComboTileBase*>(tile)) return false;
    tile->Destroy(this);
    return true;
}

bool Match3IAPlayer::TryRandomMoveAround(Match3BoardPiece* boardPiece) {
    GetValidTargetNeighborTilesFor(boardPiece);
    if (possibleTargetTiles.empty() || !InputIsOn()) return false;
    return gameLogic->TryToMoveTile(boardPiece,
                                    possibleTargetTiles[Engine::Random::Int(0, int(possibleTargetTiles.size()))]);
}

Match3BoardPiece* Match3IAPlayer::GetBoardPieceInDirection(Match3BoardPiece* boardPiece,
                                                           TileMoveDirection direction) const {
    return boardPiece->GetLink(Match3BoardPiece::DirectionToLink(direction));
}

void Match3IAPlayer::GetValidTargetNeighborTilesFor(Match3BoardPiece* boardPiece) {
    // The list is a member reused between calls, so it is emptied first. Missing links are
    // skipped: a cell without a left neighbour offers three targets at most.
    possibleTargetTiles.clear();
    for (const LinkType link : {LinkType::Top, LinkType::Right, LinkType::Bottom, LinkType::Left}) {
        if (Match3BoardPiece* neighbour = boardPiece->GetLink(link)) possibleTargetTiles.push_back(neighbour);
    }
}

Match3BoardPiece* Match3IAPlayer::GetRandomBoardPiece() {
    validBoardPieces.clear();
    const BoardData* board = gameLogic->CurrentBoardData();
    // Rows run up to and including BottomRow, columns stop before NumColumns. Without a board the
    // loop does not run, the list stays empty and the result is null.
    for (int row = 0; board && row <= board->BottomRow(); row++) {
        for (int column = 0; column < board->NumColumns(); column++) {
            Match3BoardPiece* cell = board->At(row, column);
            if (cell && cell->Tile() && cell->Tile()->CanBeMatched()) validBoardPieces.push_back(cell);
        }
    }
    if (validBoardPieces.empty()) return nullptr;
    return validBoardPieces[Engine::Random::Int(0, int(validBoardPieces.size()) - 1)];
}

}  // namespace Gemvale::Core::Utils
