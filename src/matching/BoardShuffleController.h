/*
 * Describes how a board is reshuffled: which tile goes where, the events that mark the stages, and
 * the controller that runs them. A list of ShuffleInfo is what the stages share; it is handed to
 * the routines, the animation hook and the events. The stages are virtual, so that a game's
 * variant can replace one and keep the rest.
 */
#pragma once

#include "engine/Routine.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Finder {

// Where a tile goes in a reshuffle.
class ShuffleInfo {
public:
    Engine::Ref<DefaultTile> tile;
    Engine::Ref<Match3BoardPiece> initialBoardPiece;
    Engine::Ref<Match3BoardPiece> finalBoardPiece;

    // A tile that has no final cell yet, or that is dealt its own cell again, doesn't count as
    // shuffled.
    bool IsShuffled() const { return tile && finalBoardPiece && finalBoardPiece != initialBoardPiece; }
};

// Keeps a level playable: when the player has no move left it rearranges the tiles, and when that can't help the level is
// lost.
class BoardShuffleController : public AbstractController {
public:
    using ShuffleList = std::vector<std::shared_ptr<ShuffleInfo>>;

    // These events are static: they need no controller to subscribe to, and they outlive each one.
    static inline Engine::Event<> OnBoardShuffleStarted;
    static inline Engine::Event<> OnBoardShuffleDetected;
    // The list comes by reference. A listener that needs it after the call must copy it; the copy
    // shares the same ShuffleInfo objects.
    static inline Engine::Event<const ShuffleList&> OnBoardShuffleIn;
    static inline Engine::Event<const ShuffleList&> OnBoardShuffleOut;
    static inline Engine::Event<> OnBoardShuffleFinished;
    static inline Engine::Event<> OnBoardShuffleFailed;

    int maxReshuffleTires = 5;
    float timeToNextReshuffle = 2;
    ShuffleMode shuffleMode = ShuffleMode::RemovingMatches;
    bool activateLogging = false;

    void OnDestroy() override;
    void InitializeController() override;

    bool IsBoardReshuffling() const { return isBoardReshuffling; }
    bool PauseNextReshuffle() const { return pauseNextReshuffle; }
    // A plain flag, not a count as with input locks: if two callers set it, the first to clear it
    // clears it for both.
    void SetPauseNextReshuffle(bool value) { pauseNextReshuffle = value; }

    void CheckBoard();
    void ForceReshuffle(Engine::Callback<bool, const ShuffleList&> onFinishReshuffle);
    void StopCheckBoardLogic();
    // Without events or waits.
    bool ReshuffleBoard(const BoardPieceList& boardPieces, bool immediate, bool forced);

    virtual Engine::Routine WaitForReshuffle();
    // Taken by value, because a routine goes on after its caller has moved on and a reference
    // might no longer hold. ExecuteChangeAnimation is an ordinary call and can take a reference.
    virtual Engine::Routine InCoroutine(ShuffleList shuffles);
    virtual Engine::Routine OutCoroutine(ShuffleList shuffles);
    virtual void ReshuffleFailedAction();
    virtual bool IsValidPieceToShuffle(Match3BoardPiece* piece, bool forced);
    virtual void ExecuteChangeAnimation(const ShuffleList& shuffles);
    virtual bool IsChangingTiles() { return false; }

protected:
    ShuffleList shuffles;
    Engine::Ref<Match3BoardGameLogic> logic;
    bool pauseNextReshuffle = false;
    Engine::RoutineHandle checkBoardLogicCoroutine;
    Engine::RoutineHandle waitForReshuffleCoroutine;
    Engine::RoutineHandle inCourutine;
    Engine::RoutineHandle outCourutine;
    TileList potentialTilesMoving;
    bool registeredStableBoard = false;
    bool paused = false;
    bool isBoardReshuffling = false;

private:
    // Only the settings are described; the running state above stays out of reflection.
    BOOST_DESCRIBE_CLASS(BoardShuffleController, (AbstractController),
                         (maxReshuffleTires, timeToNextReshuffle, shuffleMode, activateLogging), (), ())
};

}  // namespace Gemvale::Core::Finder
