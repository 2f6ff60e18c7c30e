#pragma once

#include <array>

#include "core/Debug.h"
#include "core/Framework.h"
#include "core/LockCounter.h"
#include "core/Singleton.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core {

class TileSwitch;

// Runs a level: takes what the loader built, starts its boards one after the other, carries out the player's swaps and
// taps, and ends the level when the board has come to rest.
class Match3BoardGameLogic : public Singleton<Match3BoardGameLogic> {
public:
    Engine::Event<> OnInitialized;
    Engine::Event<BoardData*> OnWinBoard;
    Engine::Event<BoardData*, BoardData*> OnChangeBoard;  // previous, current
    Engine::Event<BoardData*> OnStartBoard;
    Engine::Event<BoardData*> OnShowBoard;
    Engine::Event<DefaultTile*, DefaultTile*> OnUserStartedTilesSwitch;
    Engine::Event<DefaultTile*, DefaultTile*> OnUserTilesSwitchBad;
    Engine::Event<> OnUserMove;  // the player has made a move that counts, on whichever board
    Engine::Event<> OnNotMatchesFound;
    Engine::Event<bool> OnStableBoardCheckingStatusChanged;
    Engine::Event<> OnStartGame;
    Engine::Event<> OnRestartGame;
    Engine::Event<bool> OnGamePaused;
    Engine::Event<> OnLosePending;
    Engine::Event<> OnLoseFinished;
    Engine::Event<> OnWinPending;
    Engine::Event<> OnWinFinished;
    Engine::Event<> OnGameOver;

    // The switch of the framework's log.
    static inline bool& EnableDebugMessagesStatic = Debug::Enabled;

    Engine::Ref<Data::LevelData> LevelData;
    Engine::Ref<Engine::SceneObject> cachedTransform;
    Engine::Ref<Data::LevelLoader> levelLoader;
    Engine::Ref<BoardAnimations> boardAnimations;
    Engine::Ref<Engine::SceneObject> boardVisualContainer;
    BoardPieceList tileSpawners;
    Engine::Ref<Finder::AbstractMatchesFinder> MatchesFinder;
    Engine::Ref<Finder::MatchesUndoer> MatchesUndoer;
    // Row and column to the neighbour, by TileMoveDirection.
    static constexpr std::array<BoardCoord, 4> tilesMoveDirections{{{0, -1}, {-1, 0}, {0, 1}, {1, 0}}};
    ElementList SelectedElements;
    bool isPaused = false;  // no tile moves meanwhile
    Engine::Ref<Data::WinExtraAction> WinExtraActionToDo;
    Engine::Ref<::CorvidGestureRecognizer> corvidGestureRecognizer;
    bool ApplyExtraActionWhenChangeBoard = false;
    bool stopSpawnWhenChangeBoard = false;
    bool stopSpawnWhenWinGame = false;
    bool stopSpawnWhenLoseGame = true;
    bool showMultiboardPreview = false;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    BoardData* CurrentBoardData() const;
    void SetCurrentBoardData(BoardData* value);
    BoardData* FirstBoardData() const;
    int TotalBoardCount() const;
    int CurrentBoardCount();
    AbstractLoseCondition* CurrentLoseCondition() const;
    bool IsGlobalLoseCondition() const;
    AbstractWinCondition* CurrentWinCondition() const;
    const std::vector<Engine::Ref<AbstractWinCondition>>& MultiWinCondition();
    // None when the scene has none.
    Controller::MultiboardController* MultiboardController();
    Finder::BoardShuffleController* BoardShuffleController();
    Controller::EffectsController* EffectsController();
    Controller::WallsController* WallsController() const;  // of the current board
    bool BoardPieceSideMovesEnabled() const;
    bool BoardReshuffleEnabled() const;
    // The tiles are being mixed anew, since no move was left: nobody may touch them.
    bool IsReshuffling();
    bool FinalPartyEnabled() const;
    bool IsCheckingStableBoard() const { return isCheckingStableBoard; }
    void SetIsCheckingStableBoard(bool value);
    bool IsBoardStable() const { return isBoardStable; }
    void SetIsBoardStable(bool value) { isBoardStable = value; }
    bool IsLevelWon() const { return isLevelWon; }
    void SetIsLevelWon(bool value) { isLevelWon = value; }
    bool IsReady() const { return isReady; }
    bool IsGameOver() const { return isGameOver; }
    void SetIsGameOver(bool value);

    // Start of a level.
    virtual void Init();
    virtual void LoadControllers();
    virtual void Destroying() {}
    void LoadLevel();
    void InitComponent();
    virtual void StartGame();
    void ShowNextBoard(Engine::Action onFinish);
    virtual void ShowHideBoard(bool show);
    virtual void ShowHideBoard(BoardData* board, bool show);
    void SetGameActivation(bool active);
    void SetBoardEnabledState(bool isEnabled, bool applyToSpawners);
    void StopCurrentBoard();
    void ResumeCurrentBoard();
    void Pause(bool pause);
    void SetPauseResumeGame(bool isEnabled);
    std::string GetLevelType() const;
    static std::string GetLevelIndexByGroup(int level) { return std::to_string(level); }
    AbstractWinCondition* GetWinCondition();
    void DeselectAllElements();
    virtual Engine::Routine CheckMatchesCoroutine(Engine::Ref<DefaultTile> tile);
    virtual void OnTileMovingChanged(DefaultTile* tile);

    // Moves of the player. Each gives whether something was started.
    bool TryToMoveTile(DefaultTile* tile, TileMoveDirection moveDirection);
    bool TryToMoveTile(DefaultTile* srcTile, DefaultTile* dstTile);
    bool TryToMoveTile(DefaultTile* srcTile, Match3BoardPiece* dstBoardPiece);
    bool TryToMoveTile(Match3BoardPiece* srcBoardPiece, Match3BoardPiece* dstBoardPiece);
    bool TryToTapTile(DefaultTile* srcTile);
    bool CanMoveTile(DefaultTile* tile, Match3BoardPiece* targetBoardPiece) const;
    // Tells of a move of the player, and takes it from the current limit.
    void CountUserMove();

    // What still counts for it holds up the end of the level. Each such thing has a LevelEndHold.
    void IncrementCanWinLoseGame(Engine::Object* incrementer);
    void DecrementCanWinLoseGame(Engine::Object* incrementer);
    int CanWinLoseChecked() const { return int(incrementList.size()); }
    // Everybody who keeps the board busy or holds up the level's end, one line each.
    std::string DumpLocks();

    // End of a level.
    void FinishGame(bool win);
    virtual Engine::Routine ManageGameEnd(bool hasWin);
    Engine::Routine TryFinishGame(bool hasWin);
    bool CanFinishBoard();
    bool CheckAnyTilePendingAction();
    virtual bool HasWinExtraActions() const;
    void ExecuteWinExtraAction(Engine::Action onFinish);
    void ExecuteExtraActionToDo(Data::WinExtraAction* extraActionToDo, Engine::Action OnFinish);
    virtual void RaiseOnWinFinished();
    virtual void RaiseOnLoseFinished();
    // Play goes on after a loss, with exactly so much left.
    virtual void Restart();
    void UpdateConditions(int extraMoves, int extraTime);

protected:
    void ShowFirstBoard();
    void CheckUsedUpLimit();
    void StartCurrentBoardData(BoardData* board);
    void InitCurrentBoard();
    Data::LevelData* CreateLevelData(const std::vector<BoardData*>& boards);
    void Match3BoardElement_OnAnyElementSelected(Match3BoardElement* element, bool selected);
    void OnTilesSwitchAnimFinished(TileSwitch swap);
    void SwitchBack(TileSwitch swap);
    void OnWinChecked();
    void OnLoseChecked();
    bool IsLastBoard(const BoardData* board);
    void WinGame();
    void LoseGame();

    bool isCheckingStableBoard = false;
    bool isBoardStable = false;
    bool isGameOver = false;
    bool isLevelWon = false;
    bool isReady = false;
    Match3Engine::LockHold changeHold;  // on the player's input, while no board is played
    Match3Engine::LockHold endHold;     // the same since the level's end was announced
    Engine::Ref<BoardData> currentBoardData;
    std::vector<Engine::Ref<Engine::Object>> incrementList;  // who holds up the level's end, once for each time
    int decidedEnds = 0;  // grows with every victory and loss: what was asked for before is void then
    bool initializedGlobalLoseCondition = false;
    Engine::RoutineHandle checkAfterMovement;
    Engine::Ref<Controller::MultiboardController> multiboardController;
    Engine::Ref<Finder::BoardShuffleController> boardShuffleController;
    Engine::Ref<Controller::EffectsController> effectsController;
    std::vector<Engine::Ref<AbstractWinCondition>> multiWinCondition;

private:
    BOOST_DESCRIBE_CLASS(Match3BoardGameLogic, (Singleton<Match3BoardGameLogic>),
                         (levelLoader, boardVisualContainer, MatchesFinder, MatchesUndoer, WinExtraActionToDo,
                          corvidGestureRecognizer, ApplyExtraActionWhenChangeBoard, stopSpawnWhenChangeBoard,
                          stopSpawnWhenWinGame, stopSpawnWhenLoseGame, showMultiboardPreview),
                         (), ())
};

}  // namespace Gemvale::Core
