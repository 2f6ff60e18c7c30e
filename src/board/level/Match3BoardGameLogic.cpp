/*
 * Runs a level from loading to its end: it finds or loads the level, brings in its boards one
 * after another, carries out the player's swaps and taps, and decides when the level is won or
 * lost. LoadLevel must come before StartGame. The current board supplies the goal and, unless the
 * level has its own, the limit; this class listens to both. When one of them reports, a routine
 * waits until the board has come to rest and then settles the result. Input is held while boards
 * change and from a pending end onwards.
 */
#include "board/level/Match3BoardGameLogic.h"

#include <algorithm>

#include "board/conditions/AbstractWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigLevel.h"
#include "board/level/BoardAnimations.h"
#include "board/level/LevelData.h"
#include "board/level/LevelLoader.h"
#include "board/level/LevelManager.h"
#include "board/level/LockChecker.h"
#include "board/level/StabilityChecker.h"
#include "board/level/StabilityHold.h"
#include "board/level/TileSwitch.h"
#include "board/level/WinExtraAction.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/effects/EffectsController.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "matching/MultiboardController.h"
#include "matching/WallsController.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "matching/finder/MatchesUndoer.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/moves/PossibleMatchesController.h"
#include "matching/rules/MatchRuleBase.h"
#include "services/CorvidGestureRecognizer.h"
#include "services/sound/SoundEventDispatcher.h"

namespace Gemvale::Core {

using Match3Engine::LockHold;

REGISTER_CLASS(Match3BoardGameLogic)

namespace {

void EnableSpawners(const BoardData* board, bool enable) {
    board->ApplyActionToAll([enable](Match3BoardPiece* cell) {
        auto* spawner = cell ? cell->Get<TileSpawnerBehaviour>() : nullptr;
        if (spawner) spawner->SetEnabled(enable);
    });
}

// A tile that is still on its way when its board is left never arrives.
void ReleaseLocksOfTiles(const BoardData* board) {
    board->ApplyActionToAll([](Match3BoardPiece* cell) {
        if (cell && cell->Tile()) StabilityChecker::Instance()->CleanLocksForObject(cell->Tile());
    });
}

template <class T>
T* FindController(Engine::Ref<T>& known) {
    // Searches again whenever the kept reference is empty, also after the controller was
    // destroyed. The result may still be null, which callers have to check.
    if (!known) known = ControllerManager::Find<T>();
    return known;
}

}  // namespace

// The scene's part.

void Match3BoardGameLogic::OnCreate() {
    Init();
}

void Match3BoardGameLogic::Init() {
    // Comes first because the search for the PossibleMatchesController below goes through the
    // ControllerManager.
    LoadControllers();
    cachedTransform = Host();
    boardAnimations = Get<BoardAnimations>();
    // A finder that was set beforehand is kept. Unlike the undoer below, a missing one isn't
    // created, so the code that uses it checks for null.
    if (!MatchesFinder) MatchesFinder = Engine::FindFirst<AbstractMatchesFinder>();
    if (auto* moves = ControllerManager::Find<PossibleMatchesController>()) moves->Initialize(true);
    if (!MatchesUndoer) MatchesUndoer = Engine::FindFirst<Finder::MatchesUndoer>();
    if (!MatchesUndoer) {
        Debug::LogError("Not found matches undoer. Created");
        MatchesUndoer = Host()->AddComponent<Finder::MatchesUndoer>();
    }
    Match3BoardElement::OnAnyElementSelected.Add(this, &Match3BoardGameLogic::Match3BoardElement_OnAnyElementSelected);
}

void Match3BoardGameLogic::LoadControllers() {
    ControllerManager::Preload();
    if (auto* controllers = ControllerManager::Existing()) controllers->LoadControllers();
    LevelManager::Preload();
    LockChecker::Preload();
    Sounds::SoundEventDispatcher::Preload();
    StabilityChecker::Preload();
}

// Whoever is destroyed while it holds up the level's end can't give that back any more.
void Match3BoardGameLogic::OnUpdate() {
    // Leaves unless at least one holder is gone. With two holders of which one is destroyed, one
    // remains and no check follows; the check is for the moment when the list becomes empty.
    if (incrementList.empty() || std::erase_if(incrementList, [](const auto& owner) { return !owner; }) == 0) return;
    if (incrementList.empty() && StabilityChecker::IsInstanceValid()) StabilityChecker::Instance()->Check();
}

void Match3BoardGameLogic::OnDestroy() {
    Singleton::OnDestroy();
    Match3BoardElement::OnAnyElementSelected.Remove(this,
                                                    &Match3BoardGameLogic::Match3BoardElement_OnAnyElementSelected);
    // Also unhooks from DefaultTile::OnTileMovingStopped, which is static and would otherwise keep
    // a handler of a destroyed object.
    StopCurrentBoard();
    Destroying();
}

BoardData* Match3BoardGameLogic::CurrentBoardData() const {
    // Before a board has been set, the first one stands in. Code that runs ahead of the first
    // start, such as StopCurrentBoard, therefore already works on that board.
    return currentBoardData ? static_cast<BoardData*>(currentBoardData) : FirstBoardData();
}
void Match3BoardGameLogic::SetCurrentBoardData(BoardData* value) {
    currentBoardData = value;
}

BoardData* Match3BoardGameLogic::FirstBoardData() const {
    return TotalBoardCount() > 0 ? LevelData->BoardDatas().front() : nullptr;
}

int Match3BoardGameLogic::TotalBoardCount() const {
    return LevelData ? int(LevelData->BoardDatas().size()) : 0;
}

int Match3BoardGameLogic::CurrentBoardCount() {
    return MultiboardController() ? MultiboardController()->CurrentBoardCount() : 1;
}

AbstractLoseCondition* Match3BoardGameLogic::CurrentLoseCondition() const {
    const BoardData* board = CurrentBoardData();
    if (!board) return nullptr;
    // The level's own limit goes before that of the board. Without a board the answer is null,
    // even when the level has a limit.
    return IsGlobalLoseCondition() ? LevelData->GlobalLoseCondition() : board->LoseCondition();
}

bool Match3BoardGameLogic::IsGlobalLoseCondition() const {
    return LevelData && LevelData->GlobalLoseCondition();
}

AbstractWinCondition* Match3BoardGameLogic::CurrentWinCondition() const {
    const BoardData* board = CurrentBoardData();
    return board ? board->WinCondition() : nullptr;
}

const std::vector<Engine::Ref<AbstractWinCondition>>& Match3BoardGameLogic::MultiWinCondition() {
    // Filled at the first request that finds a level, in board order, and kept from then on. A
    // board without a goal leaves a null entry, so positions match those of the boards.
    if (multiWinCondition.empty() && LevelData) {
        for (const auto& board : LevelData->BoardDatas()) multiWinCondition.push_back(board->WinCondition());
    }
    return multiWinCondition;
}

MultiboardController* Match3BoardGameLogic::MultiboardController() {
    return FindController(multiboardController);
}
BoardShuffleController* Match3BoardGameLogic::BoardShuffleController() {
    return FindController(boardShuffleController);
}
EffectsController* Match3BoardGameLogic::EffectsController() {
    return FindController(effectsController);
}

WallsController* Match3BoardGameLogic::WallsController() const {
    const BoardData* board = CurrentBoardData();
    return board ? board->GetController<Controller::WallsController>() : nullptr;
}

namespace {
const ConfigLevel* ConfigOf(const BoardData* board) {
    return board ? board->ConfigLevel() : nullptr;
}
}  // namespace

bool Match3BoardGameLogic::BoardPieceSideMovesEnabled() const {
    const ConfigLevel* config = ConfigOf(CurrentBoardData());
    // Without a board or a configuration the feature counts as off, as with the two settings
    // below.
    return config && config->SideMoves;
}

bool Match3BoardGameLogic::BoardReshuffleEnabled() const {
    const ConfigLevel* config = ConfigOf(CurrentBoardData());
    return config && config->Reshuffle;
}

bool Match3BoardGameLogic::IsReshuffling() {
    return BoardShuffleController() && BoardShuffleController()->IsBoardReshuffling();
}

bool Match3BoardGameLogic::FinalPartyEnabled() const {
    const ConfigLevel* config = ConfigOf(CurrentBoardData());
    return config && config->EnableFinalParty;
}

void Match3BoardGameLogic::SetIsCheckingStableBoard(bool value) {
    // The exchange returns the old value, so listeners hear of a change and not of a repeated
    // setting.
    if (std::exchange(isCheckingStableBoard, value) != value) OnStableBoardCheckingStatusChanged(value);
}

void Match3BoardGameLogic::SetIsGameOver(bool value) {
    isGameOver = value;
    // Taken before the event goes out, so listeners to OnGameOver find input already held. Setting
    // the value to false drops the hold, which is how StartGame and Restart give input back.
    endHold = value ? AbstractTileInput::Hold() : LockHold();
    if (value) OnGameOver();
}

// Loading.

void Match3BoardGameLogic::LoadLevel() {
    // Levels are sought in three places, in this order: a LevelData below this object, loose
    // boards below it, which are put into a new level, and finally the loader.
    Data::LevelData* level = GetInChildren<Data::LevelData>();
    if (level) {
        Debug::Log("[Match3BoardGameLogic] Level already found in the scene! Loading that one: ", level);
    } else {
        level = CreateLevelData(GetAllInChildren<BoardData>());
    }
    if (!level) {
        Debug::Log("[Match3BoardGameLogic] Trying to load level ");
        Engine::SceneObject* loaded = levelLoader ? levelLoader->LoadLevel() : nullptr;
        if (loaded) {
            level = loaded->Get<Data::LevelData>();
            // The loaded object may be a single board without a level around it. It then gets a
            // level of its own, so the rest of the code can rely on having one.
            if (!level && loaded->Get<BoardData>()) level = CreateLevelData({loaded->Get<BoardData>()});
        }
        // A level without boards counts as not loaded.
        if (level && level->BoardDatas().empty()) level = nullptr;
        if (level) {
            level->SetAutoGenerateRandom(false);
        } else {
            Engine::Destroy(loaded);
        }
    }
    LevelData = level;
    if (!level) {
        Engine::Log::Error("[Match3BoardGameLogic] Failed to load level");
        return;
    }
    level->Host()->SetParent(boardVisualContainer, false);
    level->Host()->SetLocalScale(1);
    // ShowHideBoard takes a sleeping level as the sign that its first board is about to be shown,
    // and wakes it then.
    level->Host()->SetActive(false);
    changeHold = AbstractTileInput::Hold();  // until the first board can be seen
    InitComponent();
}

Data::LevelData* Match3BoardGameLogic::CreateLevelData(const std::vector<BoardData*>& boards) {
    if (boards.empty()) return nullptr;
    auto* level = Engine::NewObject("Level")->AddComponent<Data::LevelData>();
    for (BoardData* board : boards) level->AddBoardData(board);
    return level;
}

void Match3BoardGameLogic::InitComponent() {
    LevelData->InitComponent();
    for (const auto& board : LevelData->BoardDatas()) {
        const AbstractWinCondition* goal = board->WinCondition();
        // These are warnings and not errors: the board is still played, though it lacks a way to
        // be won or lost.
        if (!goal) {
            Engine::Log::Warning("\"" + board->Name() + "\" has no goal and can't be won");
        } else if (goal->isCombined || goal->isOptional) {
            Engine::Log::Warning("The goal of \"" + board->Name() +
                                 "\" is marked as a part of another, or as optional, and can't be won");
        }
        if (!board->LoseCondition() && !IsGlobalLoseCondition())
            Engine::Log::Warning("\"" + board->Name() + "\" has no limit and can't be lost");
    }
    // The controller must know the level before StartGame asks it for a preview or for the first
    // board.
    if (auto* boards = MultiboardController()) boards->Configure(LevelData);
    OnInitialized();
}

// Starting boards.

void Match3BoardGameLogic::StartGame() {
    if (!LevelData) return;
    SetIsGameOver(false);
    StabilityChecker::Instance()->ResetLock();
    if (showMultiboardPreview && MultiboardController() && LevelData->IsMultiboard()) {
        LevelData->Host()->SetActive(true);
        // The first board waits for the preview to call back; without a preview it is shown at
        // once.
        MultiboardController()->ShowPreview({this, &Match3BoardGameLogic::ShowFirstBoard});
    } else {
        ShowFirstBoard();
    }
}

void Match3BoardGameLogic::ShowFirstBoard() {
    ShowNextBoard({this, [this] {
                       // Set before OnStartGame goes out, and after the board has become the
                       // current one, so listeners find a game that is ready.
                       isReady = true;
                       OnStartGame();
                       StabilityChecker::Instance()->Check();
                   }});
}

void Match3BoardGameLogic::ShowNextBoard(Engine::Action onFinish) {
    // Pausing and unhooking come first, while the old board is still the current one. Both methods
    // work on the current board and would otherwise reach the new one.
    SetGameActivation(false);
    StopCurrentBoard();
    if (auto* boards = MultiboardController()) {
        boards->ShowNextBoard({this, [this, onFinish](BoardData* board) {
                                   if (board) {
                                       // Read before the next line changes the current board. At
                                       // the first start it is the same board as the new one,
                                       // because CurrentBoardData falls back to the first, and
                                       // then no locks are released.
                                       const BoardData* left = CurrentBoardData();
                                       StartCurrentBoardData(board);
                                       if (left != board) ReleaseLocksOfTiles(left);
                                       SetGameActivation(true);
                                       // The level-wide limit has run out while the board was brought in.
                                       if (isGameOver) SetBoardEnabledState(false, false);
                                   }
                                   // Also called when the controller has no board to give, so
                                   // whoever waits for it can go on.
                                   onFinish();
                                   CheckUsedUpLimit();
                               }});
        return;
    }
    StartCurrentBoardData(FirstBoardData());
    ShowHideBoard(true);
    SetGameActivation(true);
    onFinish();
}

// The last move may have been counted after the board before had been won, when nobody listened.
void Match3BoardGameLogic::CheckUsedUpLimit() {
    AbstractLoseCondition* limit = CurrentLoseCondition();
    // Once the game is over the limit isn't asked again, so the same loss isn't started twice.
    if (limit && !isGameOver && limit->Check()) OnLoseChecked();
}

void Match3BoardGameLogic::StartCurrentBoardData(BoardData* board) {
    // For the first board of a level, previous and board are the same, since the first one stands
    // in until one is set. Listeners to OnChangeBoard have to expect that.
    BoardData* previous = CurrentBoardData();
    SetCurrentBoardData(board);
    InitCurrentBoard();
    OnStartBoard(board);
    OnChangeBoard(previous, board);
}

void Match3BoardGameLogic::InitCurrentBoard() {
    BoardData* board = CurrentBoardData();
    if (!board) return;
    DefaultTile::OnTileMovingStopped.Add(this, &Match3BoardGameLogic::OnTileMovingChanged);
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) {
        limit->Host()->SetActive(true);
        // Limit and goal start paused and are let go by SetBoardEnabledState once the board is
        // activated, so they don't run while it is still being brought in.
        limit->Pause(true);
        // A limit of the whole level is initialised with the first board and not again. With three
        // boards, this runs for the first and is skipped for the other two.
        if (IsGlobalLoseCondition() && !std::exchange(initializedGlobalLoseCondition, true)) limit->InitComponent();
    }
    if (AbstractWinCondition* goal = board->WinCondition()) {
        goal->Host()->SetActive(true);
        goal->Pause(true);
    }
    ResumeCurrentBoard();
    // With the flag set, a board without an action also clears the one left by the board before.
    if (ApplyExtraActionWhenChangeBoard) WinExtraActionToDo = board->WinExtraAction;
    if (MatchesFinder) MatchesFinder->SetBoard(board);
    // Done after the finder has been given the new board.
    if (MatchesUndoer) MatchesUndoer->UndoMatches(board);
}

void Match3BoardGameLogic::SetGameActivation(bool active) {
    if (CurrentBoardData()) SetBoardEnabledState(active, !active && stopSpawnWhenChangeBoard);
    // An empty hold replaces the old one and thereby lets input go. This hold is separate from
    // endHold, so activating a board doesn't give input back while the end of the level is
    // pending.
    changeHold = active ? LockHold() : AbstractTileInput::Hold();
}

void Match3BoardGameLogic::SetBoardEnabledState(bool isEnabled, bool applyToSpawners) {
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) {
        // Limit, gestures and goal are switched together. Spawners are left as they are unless
        // asked for, so tiles can keep falling on a board that is otherwise stopped.
        limit->Pause(!isEnabled);
    } else {
        Debug::LogError("[MatchBoardGameLogic] Not configured lose condition");
    }
    // The recognizer stays when scenes change, and then takes the place of the one that this scene has brought.
    if (corvidGestureRecognizer.WasSet() && !corvidGestureRecognizer) {
        corvidGestureRecognizer = ::CorvidGestureRecognizer::Instance();
    }
    if (corvidGestureRecognizer) corvidGestureRecognizer->Host()->SetActive(isEnabled);
    if (AbstractWinCondition* goal = CurrentWinCondition()) goal->Pause(!isEnabled);
    if (applyToSpawners && CurrentBoardData()) EnableSpawners(CurrentBoardData(), isEnabled);
}

void Match3BoardGameLogic::ShowHideBoard(bool show) {
    // Hiding puts the whole level to sleep and not just the board, so the next board shown wakes
    // the level again.
    if (LevelData && !show) LevelData->Host()->SetActive(false);
    ShowHideBoard(CurrentBoardData(), show);
}

void Match3BoardGameLogic::ShowHideBoard(BoardData* board, bool show) {
    if (!board) return;
    if (show) {
        // The level sleeps until its first board is shown; the other boards then sleep on.
        if (LevelData && !LevelData->Host()->ActiveSelf()) {
            // Done while the level still sleeps, so that waking it doesn't briefly show the other
            // boards.
            for (const auto& other : LevelData->BoardDatas()) other->Host()->SetActive(other == board);
            LevelData->Host()->SetActive(true);
        }
        OnShowBoard(board);
    }
    board->Host()->SetActive(show);
    board->ApplyActionToAll([show](Match3BoardPiece* cell) {
        const DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (!tile || !tile->view) return;
        if (show) {
            tile->view->PlayShowAnimation();
        } else {
            tile->view->PlayHideAnimation();
        }
    });
}

// Unhooks from the limit and goal that are current at this moment. It has to run before the
// current board changes, or the old board's conditions would keep their handlers.
void Match3BoardGameLogic::StopCurrentBoard() {
    DefaultTile::OnTileMovingStopped.Remove(this, &Match3BoardGameLogic::OnTileMovingChanged);
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) {
        limit->OnLoseChecked.Remove(this, &Match3BoardGameLogic::OnLoseChecked);
    }
    if (AbstractWinCondition* goal = CurrentWinCondition()) {
        goal->OnWinChecked.Remove(this, &Match3BoardGameLogic::OnWinChecked);
    }
}

// Never listens twice, or a won board would skip the next one.
void Match3BoardGameLogic::ResumeCurrentBoard() {
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) {
        limit->OnLoseChecked.Remove(this, &Match3BoardGameLogic::OnLoseChecked);
        limit->OnLoseChecked.Add(this, &Match3BoardGameLogic::OnLoseChecked);
    }
    if (AbstractWinCondition* goal = CurrentWinCondition()) {
        goal->OnWinChecked.Remove(this, &Match3BoardGameLogic::OnWinChecked);
        goal->OnWinChecked.Add(this, &Match3BoardGameLogic::OnWinChecked);
    }
}

void Match3BoardGameLogic::Pause(bool pause) {
    OnGamePaused(pause);
    // After the end of the game the limit stays as it was left, so closing a pause doesn't set it
    // going again.
    if (AbstractLoseCondition* limit = isGameOver ? nullptr : CurrentLoseCondition()) limit->Pause(pause);
    isPaused = pause;
}

void Match3BoardGameLogic::SetPauseResumeGame(bool isEnabled) {
    // Unlike Pause, this leaves the limit alone and stops the supply of tiles. On resuming, the
    // board is checked, since nothing else may happen that would lead to it.
    isPaused = !isEnabled;
    if (CurrentBoardData()) EnableSpawners(CurrentBoardData(), isEnabled);
    if (isEnabled) StabilityChecker::Instance()->Check();
}

std::string Match3BoardGameLogic::GetLevelType() const {
    return LevelData ? LevelData->GetLevelType() : "";
}

AbstractWinCondition* Match3BoardGameLogic::GetWinCondition() {
    return CurrentWinCondition();
}

void Match3BoardGameLogic::Match3BoardElement_OnAnyElementSelected(Match3BoardElement* element, bool selected) {
    // Keeps the selected elements in the order of their selection, without duplicates. Repeated
    // reports of the same state change nothing.
    const auto known =
        std::find(SelectedElements.begin(), SelectedElements.end(), Engine::Ref<Match3BoardElement>(element));
    if (selected && known == SelectedElements.end()) {
        SelectedElements.push_back(element);
    } else if (!selected && known != SelectedElements.end()) {
        SelectedElements.erase(known);
    }
}

void Match3BoardGameLogic::DeselectAllElements() {
    // Walks over a copy, because an element that is deselected may report to the handler above,
    // which erases it from the list.
    for (const auto& element : ElementList(SelectedElements)) {
        if (element) element->Select(false, true);
    }
    SelectedElements.clear();
}

// A tile has landed: one that can't be matched itself may have brought others of its column together.

void Match3BoardGameLogic::OnTileMovingChanged(DefaultTile* tile) {
    // While one check is waiting, further landings don't start another.
    if (!checkAfterMovement.IsRunning()) checkAfterMovement = Engine::StartRoutine(this, CheckMatchesCoroutine(tile));
}

Engine::Routine Match3BoardGameLogic::CheckMatchesCoroutine(Engine::Ref<DefaultTile> tile) {
    co_await Engine::Seconds(0.2f);
    const BoardData* board = CurrentBoardData();
    // Much can change during the wait: the tile may be gone or out of its cell, and the board may
    // have been replaced. Each of these ends the check.
    if (!board || !MatchesFinder || !tile || !tile->BoardPiece() || tile->Board() != board) co_return;
    if (tile->CanBeMatched() || tile->IsMoving()) co_return;
    TileList column;
    bool isMoving = false;
    board->ApplyActionToColumn(tile->BoardPiece()->BoardPosition().col, [&](Match3BoardPiece* cell) {
        DefaultTile* other = cell ? cell->Tile() : nullptr;
        if (!other) return;
        column.push_back(other);
        isMoving |= other->IsMoving();
    });
    // One moving tile is enough to leave the column alone, since its tiles aren't in their final
    // places yet.
    if (!isMoving && !MatchesFinder->FindMatchesFromTiles(column, false).empty())
        MatchesFinder->DestroyAllMatches(true);
}

// Moves of the player.

namespace {
bool CanBeTouched(const DefaultTile* tile) {
    return tile->cachedCollider && tile->cachedCollider->Enabled();
}

// Held, on its way, or going.
bool IsOccupied(const DefaultTile* tile) {
    return tile->IsLocked() || tile->IsMoving() || tile->IsSwitching() || tile->movedByInput ||
           tile->IsTileCombining() || tile->IsDestroying() || tile->IsRetained();
}
}  // namespace

bool Match3BoardGameLogic::TryToMoveTile(DefaultTile* tile, TileMoveDirection moveDirection) {
    const BoardData* board = CurrentBoardData();
    if (!board || !tile || !CanBeTouched(tile) || !tile->BoardPiece()) return false;
    // The value Count isn't a direction and stands for a tap on the tile.
    if (moveDirection == TileMoveDirection::Count) return TryToTapTile(tile);
    BoardCoord target = tile->BoardPiece()->BoardPosition();
    // A step over the edge is clamped back onto the board. A tile in column 0 that is pushed
    // towards column -1 keeps its own cell as target, and the move is then refused because source
    // and target tile are the same.
    target.OffsetByAndClamp(tilesMoveDirections[int(moveDirection)], board->NumRows() - 1, board->NumColumns() - 1);
    return TryToMoveTile(tile->BoardPiece(), board->At(target));
}

bool Match3BoardGameLogic::TryToMoveTile(DefaultTile* srcTile, DefaultTile* dstTile) {
    return srcTile && dstTile && TryToMoveTile(srcTile->BoardPiece(), dstTile->BoardPiece());
}

bool Match3BoardGameLogic::TryToMoveTile(DefaultTile* srcTile, Match3BoardPiece* dstBoardPiece) {
    return srcTile && TryToMoveTile(srcTile->BoardPiece(), dstBoardPiece);
}

// The other overloads end here, apart from a tap. A true result means that the animation has
// begun, not that the move succeeded; that is decided in OnTilesSwitchAnimFinished.
bool Match3BoardGameLogic::TryToMoveTile(Match3BoardPiece* srcBoardPiece, Match3BoardPiece* dstBoardPiece) {
    if (!srcBoardPiece || !dstBoardPiece || isGameOver || isLevelWon || !boardAnimations) return false;
    if (IsReshuffling()) return false;
    DefaultTile* srcTile = srcBoardPiece->Tile();
    DefaultTile* dstTile = dstBoardPiece->Tile();
    if (!srcTile || !CanBeTouched(srcTile)) return false;
    // An empty target cell passes here. Whether the tile may go there is up to CanMoveTile.
    if (dstTile && (dstTile == srcTile || !CanBeTouched(dstTile))) return false;
    if (!CanMoveTile(srcTile, dstBoardPiece)) {
        DeselectAllElements();
        return false;
    }

    if (MatchesFinder) MatchesFinder->BeginCascade();
    OnUserStartedTilesSwitch(srcTile, dstTile);
    // Both tiles have to agree. If just one would combine, they are swapped as usual.
    const bool combine = dstTile && srcTile->CanCombineWith(dstTile) && dstTile->CanCombineWith(srcTile);
    const TileSwitch swap(srcBoardPiece, dstBoardPiece);
    // The swap is captured by value, because this call has long returned when the animation ends.
    const BoardAnimations::AnimFinished finished(this, [this, swap](auto...) { OnTilesSwitchAnimFinished(swap); });
    if (combine) {
        boardAnimations->CombineTiles(srcBoardPiece, dstBoardPiece, true, finished);
    } else {
        boardAnimations->SwitchTiles(srcBoardPiece, dstBoardPiece, true, finished);
    }
    return true;
}

bool Match3BoardGameLogic::CanMoveTile(DefaultTile* tile, Match3BoardPiece* targetBoardPiece) const {
    const Match3BoardPiece* cell = tile->BoardPiece();
    if (!cell || cell == targetBoardPiece || IsOccupied(tile) || cell->IsRetained()) return false;
    // The target cell must be a real one that is neither locked nor held; it may still be without
    // a tile.
    if (targetBoardPiece->IsEmpty() || targetBoardPiece->IsLocked() || targetBoardPiece->IsRetained()) return false;
    DefaultTile* other = targetBoardPiece->Tile();
    if (other && IsOccupied(other)) return false;
    if (!tile->CanMoveAt(targetBoardPiece)) return false;
    // In a swap the other tile must be able to take this one's place as well. With no tile there,
    // the moving tile itself has to allow going to an empty cell.
    return other ? other->CanMoveAt(tile->BoardPiece()) : tile->canBeMovedToEmptyTileBoardPiece;
}

void Match3BoardGameLogic::OnTilesSwitchAnimFinished(TileSwitch swap) {
    swap.Arrive(CurrentBoardData());
    DefaultTile* source = swap.Source();
    DefaultTile* destination = swap.Destination();
    const bool bothSpecial = swap.AreBothSpecial();
    const bool goesOff = swap.GoesOff();
    // Two special tiles have a search of their own, and its result must be carried out by
    // DestroySpecialMatches further down. Ordinary matches go through DestroyAllMatches.
    const bool matched =
        MatchesFinder && (bothSpecial ? MatchesFinder->FindSpecialMatches(swap.Tiles())
                                      : !MatchesFinder->FindMatchesFromTiles(swap.Tiles(), false).empty());
    // A swap that achieves nothing is turned back and returns before CountUserMove, so it doesn't
    // cost the player a move.
    if (!goesOff && !matched) {
        OnUserTilesSwitchBad(source, destination);
        SwitchBack(swap);
        if (source) source->RaiseEventSwitchBackOnFail(destination);
        if (destination) destination->RaiseEventSwitchBackOnFail(source);
        return;
    }

    swap.Land();
    if (matched && bothSpecial) {
        MatchesFinder->DestroySpecialMatches();
    } else if (matched) {
        MatchesFinder->DestroyAllMatches(true);
    }
    // Each tile is told about the other and either may be missing by now, so both are checked.
    if (source) source->RaiseEventSwitchSuccess(destination);
    if (destination) destination->RaiseEventSwitchSuccess(source);
    swap.Forget();
    // Comes last, so a limit that this move uses up reports after the move's matches have been set
    // off.
    CountUserMove();
}

void Match3BoardGameLogic::SwitchBack(TileSwitch swap) {
    swap.TurnBack();
    // Keeps the board from counting as stable while the tiles go back. It is shared with the
    // callback because it has to last beyond this call.
    const auto busy = std::make_shared<StabilityHold>(this);
    boardAnimations->SwitchTiles(swap.SourceCell(), swap.DestinationCell(), false,
                                 {this, [this, swap, busy](auto...) mutable {
                                      // The tiles arrive before the hold is released, since the
                                      // release may lead to a check of the board.
                                      swap.ArriveBack(CurrentBoardData());
                                      busy->Release();
                                  }});
}

bool Match3BoardGameLogic::TryToTapTile(DefaultTile* srcTile) {
    if (!srcTile || !MatchesFinder) return false;
    const MatchList matches = MatchesFinder->FindMatchesFromTile(srcTile);
    // A tap that matches nothing is refused and costs no move.
    if (matches.empty()) return false;
    for (const auto& match : matches) {
        for (const auto& tile : match->tiles) {
            // Clears the directions counted during the search before the rule acts on the tiles.
            if (tile) tile->ResetMatchCountDirections();
        }
        if (match->rule) match->rule->RaiseMatchActions(match->tiles, false, true);
    }
    // One tap is one move, however many matches it has set off.
    CountUserMove();
    return true;
}

void Match3BoardGameLogic::CountUserMove() {
    OnUserMove();
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) limit->NewMove();
}

// End of a level.

void Match3BoardGameLogic::IncrementCanWinLoseGame(Engine::Object* incrementer) {
    // The same object may hold more than once, with an entry for each call. After two increments
    // and one decrement it still holds up the end.
    incrementList.push_back(incrementer);
}

void Match3BoardGameLogic::DecrementCanWinLoseGame(Engine::Object* incrementer) {
    const auto held = std::find(incrementList.begin(), incrementList.end(), Engine::Ref<Engine::Object>(incrementer));
    // An unknown holder is ignored, which also covers one that gives back twice.
    if (held == incrementList.end()) return;
    incrementList.erase(held);
    // The board may have come to rest while it was held, and without this check nobody would
    // notice that the level can now end.
    if (incrementList.empty() && StabilityChecker::IsInstanceValid()) StabilityChecker::Instance()->Check();
}

// Lists what may be keeping a level from ending, one line each: stability and element locks,
// holders, running effects, and tiles that are still to come or have something to do. Useful when
// CanFinishBoard stays false.
std::string Match3BoardGameLogic::DumpLocks() {
    std::string text = StabilityChecker::Instance()->DumpLocks() + LockChecker::Instance()->DumpLocks();
    for (const auto& owner : incrementList) {
        text += "holds up the end: " + (owner ? owner->ToText() : "somebody who is gone") + "\n";
    }
    if (EffectsController()) {
        for (const auto& effect : EffectsController()->CurrentEffects) {
            if (effect) text += "running: " + effect->ToText() + "\n";
        }
    }
    if (const BoardData* board = CurrentBoardData()) {
        board->ApplyActionToAll([&text](Match3BoardPiece* cell) {
            if (!cell) return;
            if (cell->HasPendingTileToSpawn()) text += "has a tile to come: " + cell->ToText() + "\n";
            // The question may make it fall out of the cell.
            if (DefaultTile* tile = cell->Tile(); tile && tile->HasPendingAction())
                text += "has something to do: " + tile->ToText() + "\n";
            // The tile is asked for anew, since the question above may have taken it out of the
            // cell.
            for (Match3BoardElement* element :
                 {static_cast<Match3BoardElement*>(cell), static_cast<Match3BoardElement*>(cell->Tile())}) {
                if (!element) continue;
                if (element->IsRetained())
                    text += "held: " + element->ToText() + " by " + element->owner->ToText() + "\n";
                for (const auto& locker : element->Lockers())
                    text += "locked: " + element->ToText() + " by " +
                            (locker ? locker->ToText() : "somebody who is gone") + "\n";
            }
        });
    }
    return text;
}

// Once: whatever reaches the goal after that, such as one more key, would tell it again.
void Match3BoardGameLogic::OnWinChecked() {
    if (AbstractWinCondition* goal = CurrentWinCondition()) {
        goal->OnWinChecked.Remove(this, &Match3BoardGameLogic::OnWinChecked);
    }
    OnWinBoard(CurrentBoardData());
    // A board that has a successor doesn't end the game; play moves on and no win is reported for
    // the level.
    if (MultiboardController() && MultiboardController()->HasNextBoard()) {
        // It may have come without a possible move.
        ShowNextBoard({this, [] { StabilityChecker::Instance()->Check(); }});
    } else {
        FinishGame(true);
    }
}

void Match3BoardGameLogic::OnLoseChecked() {
    FinishGame(false);
}
void Match3BoardGameLogic::FinishGame(bool win) {
    Engine::StartRoutine(this, ManageGameEnd(win));
}

Engine::Routine Match3BoardGameLogic::ManageGameEnd(bool hasWin) {
    // A result that arrives after the game is over is dropped. Before that, a win and a loss may
    // both be waiting, and TryFinishGame lets one of them through.
    if (isGameOver || !LevelData) co_return;
    endHold = AbstractTileInput::Hold();
    if (hasWin) {
        // The win already stands, so the limit is stopped while the board settles.
        if (AbstractLoseCondition* limit = CurrentLoseCondition()) limit->Pause(true);
        OnWinPending();
    } else {
        OnLosePending();
    }
    co_await TryFinishGame(hasWin);
    // Unless the level goes on: with its next board, or since the player was given more at once.
    if (isGameOver) StopCurrentBoard();
}

// Without a multiboard controller only the first board is played.
bool Match3BoardGameLogic::IsLastBoard(const BoardData* board) {
    return !MultiboardController() || !LevelData || LevelData->BoardDatas().back() == board;
}

Engine::Routine Match3BoardGameLogic::TryFinishGame(bool hasWin) {
    // Remembers how many ends had been decided. If a win and a loss both start at 0, the first to
    // finish raises the count to 1, and the other sees 1 instead of 0 and gives up. isGameOver
    // alone wouldn't do, because Restart may have set it back to false in between.
    const int decided = decidedEnds;
    const Engine::Ref<BoardData> board = CurrentBoardData();
    co_await Engine::Seconds(0.5f);
    // Waits for the effects of the last move, which may still reach the goal. It also stops
    // waiting when another routine has ended the game.
    co_await Engine::Until([this] { return isGameOver || CanFinishBoard(); });
    if (isGameOver || decidedEnds != decided) co_return;

    // The board's last move may have reached its goal after all. On the last board that wins the level; on another one
    // play goes on, unless it was the whole level's limit that has run out.
    const AbstractWinCondition* goal = board ? board->WinCondition() : nullptr;
    const bool goalReached = goal && goal->isCompleted;
    const bool isLast = IsLastBoard(board);
    if (!hasWin && goalReached && !isLast && !IsGlobalLoseCondition()) {
        // The loss is dropped and input is given back, because the next board is still to be
        // played.
        endHold = {};
        co_return;
    }

    decidedEnds++;
    // Set before the result is announced, so a listener that calls Restart can set it back to
    // false without it being overwritten here.
    SetIsGameOver(true);
    // A loss turns into a win when the goal of the last board was completed while waiting, for
    // example by tiles that were still falling after the last move.
    if (hasWin || (goalReached && isLast)) {
        WinGame();
    } else {
        LoseGame();
    }
}

bool Match3BoardGameLogic::CanFinishBoard() {
    // With no board there is nothing to wait for.
    const BoardData* board = CurrentBoardData();
    if (!board) return true;
    bool isSpawning = false;
    board->ApplyActionToAll([&](Match3BoardPiece* cell) { isSpawning |= cell && cell->HasPendingTileToSpawn(); });
    // The whole board must be quiet at the same moment: no tile to come, no pending action,
    // stable, no effects and no locked element. A missing effects controller also gives false, so
    // a scene needs one for its level to end.
    return !isSpawning && !CheckAnyTilePendingAction() && StabilityChecker::Instance()->IsStable() &&
           EffectsController() && !EffectsController()->IsRunningEffects() && !LockChecker::Instance()->IsLocked();
}

bool Match3BoardGameLogic::CheckAnyTilePendingAction() {
    // Those who hold up the end count as pending even when no tile has anything to do.
    bool isPending = CanWinLoseChecked() > 0;
    if (const BoardData* board = CurrentBoardData()) {
        board->ApplyCancellableActionToAll([&](Match3BoardPiece* cell) {
            isPending |= cell && cell->Tile() && cell->Tile()->HasPendingAction();
            return !isPending;
        });
    }
    return isPending;
}

void Match3BoardGameLogic::WinGame() {
    // The limit learns of the win before the extra action starts.
    if (AbstractLoseCondition* limit = CurrentLoseCondition()) limit->DoWin();
    if (HasWinExtraActions()) {
        ExecuteWinExtraAction({this, &Match3BoardGameLogic::RaiseOnWinFinished});
    } else {
        RaiseOnWinFinished();
    }
    // Runs right after the extra action has been started, and doesn't wait for it. The player's
    // part of the board is off during the bonus phase, while spawners go on unless
    // stopSpawnWhenWinGame is set.
    SetBoardEnabledState(false, stopSpawnWhenWinGame);
}

void Match3BoardGameLogic::LoseGame() {
    RaiseOnLoseFinished();
    // A listener may have called Restart inside OnLoseFinished, for example to give the player
    // more moves. The game is then no longer over and the board must stay enabled.
    if (isGameOver) SetBoardEnabledState(false, stopSpawnWhenLoseGame);
}

bool Match3BoardGameLogic::HasWinExtraActions() const {
    return bool(WinExtraActionToDo);
}

void Match3BoardGameLogic::ExecuteWinExtraAction(Engine::Action onFinish) {
    ExecuteExtraActionToDo(WinExtraActionToDo, std::move(onFinish));
}

void Match3BoardGameLogic::ExecuteExtraActionToDo(Data::WinExtraAction* extraActionToDo, Engine::Action OnFinish) {
    if (!extraActionToDo) {
        OnFinish();
        return;
    }
    // The action serves as a template. A copy is played and destroyed afterwards, so the template
    // can be used again.
    Data::WinExtraAction* phase = Engine::Instantiate(extraActionToDo);
    phase->Host()->SetActive(true);
    phase->StartActions([OnFinish](Data::WinExtraAction* finished) {
        // The copy goes before the callback runs, as that may already lead on to something else.
        Engine::Destroy(finished->Host());
        OnFinish();
    });
}

void Match3BoardGameLogic::RaiseOnWinFinished() {
    // Set before the event, so that listeners can read it. While it is true, TryToMoveTile refuses
    // swaps.
    isLevelWon = true;
    OnWinFinished();
}

void Match3BoardGameLogic::RaiseOnLoseFinished() {
    isLevelWon = false;
    OnLoseFinished();
}

// Takes the same board up again after an end, with its tiles as they are; nothing is loaded or
// initialised anew. The spawners are switched on too, because a win or a loss may have stopped
// them.
void Match3BoardGameLogic::Restart() {
    Debug::Log("[Match3BoardGameLogic] StartGame called...");
    SetIsGameOver(false);
    StabilityChecker::Instance()->ResetLock();
    SetBoardEnabledState(true, true);
    // The goal's handler was removed when it reported, and the rest may have gone with the end of
    // the game. Hooking up again doesn't double those still in place.
    ResumeCurrentBoard();
    OnRestartGame();
}

void Match3BoardGameLogic::UpdateConditions(int extraMoves, int extraTime) {
    AbstractLoseCondition* limit = CurrentLoseCondition();
    if (!limit) return;
    const bool isMoves = Engine::As<AbstractMoveLoseCondition>(limit);
    const bool isTime = Engine::As<TimeLoseCondition>(limit);
    // Picks the amount that suits the limit. With 5 moves and 30 seconds on offer, a move limit
    // gets 5, a time limit 30 and another kind 0.
    limit->UpdateCondition(isMoves ? extraMoves : isTime ? extraTime : 0);
}

}  // namespace Gemvale::Core
