/*
 * Holds the settings of the automatic player and the state that its two routines share. One
 * routine sends out moves, the other stops and restarts it, and both handles are kept so that a
 * repeated start does not create a second pair. The two cell lists are scratch space for random
 * moves.
 */
#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "matching/finder/MatchData.h"

namespace Gemvale::Core::Utils {

// Plays a level by itself: again and again a burst of moves, preferably ones that make a match, and a break when
// nothing has been destroyed for a while.
class Match3IAPlayer : public Engine::Component {
public:
    bool useOnlyRandomMoves = false;
    // Rules out random cells even when no match is known; together with useOnlyRandomMoves it
    // leaves no move to make.
    bool useOnlyPossibleMoves = true;
    int maxSimultaneousMoves = 10;
    // Lower end of the random wait in seconds between two bursts, not between the moves of one
    // burst.
    float delayBetweenEachMove = 0.3f;
    float maxDelayBetweenMoves = 0.6f;
    float tryTimeUntilDecideNoMatchMade = 4;
    float waitTimeBeforeNextRetry = 3;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    void OnGameStarted();
    bool MustStopUpdate() const;
    Engine::Routine UpdateAI();
    Engine::Routine CheckTimeElapsedSinceLastMatchFound();
    Engine::Routine FindAndDoMove();
    bool TryPossibleMatchMove(const PossibleMatchData& move);
    bool TryRandomMoveAround(Match3BoardPiece* boardPiece);
    Match3BoardPiece* GetBoardPieceInDirection(Match3BoardPiece* boardPiece, TileMoveDirection direction) const;
    void GetValidTargetNeighborTilesFor(Match3BoardPiece* boardPiece);
    Match3BoardPiece* GetRandomBoardPiece();

private:
    void OnDestroyLastFoundMatches();

    float lastTimeMatchFound = 0;
    bool gameStarted = false;
    Engine::Ref<Match3BoardGameLogic> gameLogic;
    BoardPieceList validBoardPieces;
    BoardPieceList possibleTargetTiles;
    Engine::Ref<PossibleMatchesController> possibleMatchesController;
    Engine::RoutineHandle moveLoop;
    Engine::RoutineHandle watchdog;

    BOOST_DESCRIBE_CLASS(Match3IAPlayer, (Engine::Component),
                         (useOnlyRandomMoves, useOnlyPossibleMoves, maxSimultaneousMoves, delayBetweenEachMove,
                          maxDelayBetweenMoves, tryTimeUntilDecideNoMatchMade, waitTimeBeforeNextRetry),
                         (), ())
};

}  // namespace Gemvale::Core::Utils
