#pragma once

#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Finder {

// Where a tile goes in a reshuffle.
class ShuffleInfo {
public:
    Engine::Ref<DefaultTile> tile;
    Engine::Ref<Match3BoardPiece> initialBoardPiece;
    Engine::Ref<Match3BoardPiece> finalBoardPiece;

    bool IsShuffled() const { return tile && finalBoardPiece && finalBoardPiece != initialBoardPiece; }
};

// Keeps a level playable: when the player has no move left it rearranges the tiles, and when that can't help the level
// is lost.
class BoardShuffleController : public AbstractController {
public:
    using ShuffleList = std::vector<std::shared_ptr<ShuffleInfo>>;

    static inline Engine::Event<> OnBoardShuffleStarted;
    static inline Engine::Event<> OnBoardShuffleDetected;
    static inline Engine::Event<const ShuffleList&> OnBoardShuffleIn;
    static inline Engine::Event<const ShuffleList&> OnBoardShuffleOut;
    static inline Engine::Event<> OnBoardShuffleFinished;
    static inline Engine::Event<> OnBoardShuffleFailed;

    int maxReshuffleTires = 5;
    float timeToNextReshuffle = 2;
    ShuffleMode shuffleMode = ShuffleMode::RemovingMatches;
    bool activateLogging = false;

    void OnStart() override;
    void OnDestroy() override;

    bool IsBoardReshuffling() const { return isBoardReshuffling; }
    bool PauseNextReshuffle() const { return pauseNextReshuffle; }
    void SetPauseNextReshuffle(bool value) { pauseNextReshuffle = value; }

    void CheckBoard();
    void ForceReshuffle(Engine::Callback<bool, const ShuffleList&> onFinishReshuffle);
    void StopCheckBoardLogic();
    // Of these cells only, without events or waits. Gives whether the player then has a move.
    bool ReshuffleBoard(const BoardPieceList& boardPieces, bool immediate, bool forced);
    // The same for the whole board.
    bool ReshuffleBoard(bool immediate, bool forced);
    // Those of the cells whose tile could take this one's place and make no match there.
    static BoardPieceList GetBoardPiecesThatMoveInWithoutMatch(DefaultTile* tile, BoardPieceList cells);

    virtual Engine::Routine WaitForReshuffle();
    virtual Engine::Routine InCoroutine(ShuffleList shuffles);
    virtual Engine::Routine OutCoroutine(ShuffleList shuffles);
    virtual void ReshuffleFailedAction();
    virtual bool IsValidPieceToShuffle(Match3BoardPiece* piece, bool forced);
    virtual void ExecuteChangeAnimation(const ShuffleList& shuffles);
    virtual bool IsChangingTiles() { return false; }

    void Pause(bool value);
    void LockBoardToReshuffle() { isBoardReshuffling = true; }
    void UnlockBoard() { isBoardReshuffling = false; }
    bool IsAnyTileMoving() const;

protected:
    void HandleOnInitialized();
    void HandleOnChangeBoard(BoardData* previousBoard, BoardData* currentBoard);
    void HandleOnRestartGame();
    void HandleOnLosePending();
    void HandleOnGameOver() { Pause(true); }
    void HandleOnWinBoard(BoardData* board);
    void ListenToStableBoard(bool listen);

    Engine::Routine CheckBoardLogic(bool forced, Engine::Callback<bool, const ShuffleList&> onFinishReshuffle);
    Engine::Routine Reshuffle(bool forced, Engine::Callback<bool, const ShuffleList&> onFinishReshuffle);
    Engine::Routine ShowTilesAgain(ShuffleList shuffles);
    void StartCheck(bool forced, Engine::Callback<bool, const ShuffleList&> onFinishReshuffle);
    bool NeedsReshuffle();
    bool CanHavePossibleMatches() const;
    void Fail();
    // One pass; gives the cells that it moved tiles into.
    BoardPieceList RearrangeTiles(const BoardPieceList& boardPieces, bool immediate, bool forced);
    BoardPieceList ShuffleRandom(const BoardPieceList& cells, bool immediate);
    BoardPieceList ShuffleRemovingMatches(BoardPieceList cells, bool immediate, bool forced);
    Match3BoardPiece* ChoosePartner(DefaultTile* tile, BoardPieceList cells) const;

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
    bool areTilesHidden = false;  // the in step has begun, the out step has not

private:
    BOOST_DESCRIBE_CLASS(BoardShuffleController, (AbstractController),
                         (maxReshuffleTires, timeToNextReshuffle, shuffleMode, activateLogging), (), ())
};

}  // namespace Gemvale::Core::Finder
