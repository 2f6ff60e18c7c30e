/*
 * Does the common work of a level's goals: it listens to what happens to tiles, passes on what
 * concerns its own board, and announces progress and the win. InitComponent waits for the start of
 * the game; from then on the condition is subscribed while it is enabled. The tile events are
 * shared by all boards, so each passes through IsOnOwnBoard before it reaches a Handle method.
 * CheckWin reports progress first, and then the win if the goal stands on its own.
 */
#include "board/conditions/AbstractWinCondition.h"

#include <algorithm>

#include "board/conditions/CombinedWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/ReplaceChildren.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/BoardDataProvider.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "services/AssetPath.h"
#include "services/state/TweaksSystem.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(AbstractWinCondition)

void AbstractWinCondition::OnCreate() {
    Pause(true);
}

void AbstractWinCondition::OnEnable() {
    Pause(false);
    // Before the start there is nothing to count, and InstanceOnStartGame subscribes then. This
    // line serves a board that is shown later.
    if (hasGameStarted) SubscribeEvents();
}

// Before anything of a board that is taken away is destroyed: those tiles don't count.
void AbstractWinCondition::OnDisable() {
    UnsubscribeEvents();
}

BoardData* AbstractWinCondition::Board() const {
    // Looked up once and kept. While no parent has a board the result stays null, and the next
    // call looks again.
    if (!boardData) boardData = GetInParents<BoardData>();
    return boardData;
}
void AbstractWinCondition::SetBoard(BoardData* value) {
    boardData = value;
}
Data::WinConditionSet* AbstractWinCondition::WinConditionsSet() const {
    return winConditionsSet;
}
void AbstractWinCondition::SetWinConditionsSet(Data::WinConditionSet* value) {
    winConditionsSet = value;
}

void AbstractWinCondition::InitComponent() {
    auto& onStartGame = Match3BoardGameLogic::Instance()->OnStartGame;
    // Removed before it is added, so a second InitComponent doesn't leave two entries that would
    // both be called.
    onStartGame.Remove(this, &AbstractWinCondition::InstanceOnStartGame);
    onStartGame.Add(this, &AbstractWinCondition::InstanceOnStartGame);
}

void AbstractWinCondition::InstanceOnStartGame() {
    hasGameStarted = true;
    if (ActiveAndEnabled()) SubscribeEvents();  // else when its board is shown
    Pause(false);
}

void AbstractWinCondition::SubscribeEvents() {
    // Both OnEnable and the start of the game lead here; without the flag each tile could be
    // counted twice.
    if (isSubscribed) return;
    isSubscribed = true;
    Match3BoardPiece::OnTileDetached.Add(this, &AbstractWinCondition::OnAnyTileDetached);
    Match3BoardPiece::OnTileHitted.Add(this, &AbstractWinCondition::OnAnyTileHitted);
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &AbstractWinCondition::OnAnyElementDestroyed);
}

void AbstractWinCondition::UnsubscribeEvents() {
    if (!isSubscribed) return;
    isSubscribed = false;
    Match3BoardPiece::OnTileDetached.Remove(this, &AbstractWinCondition::OnAnyTileDetached);
    Match3BoardPiece::OnTileHitted.Remove(this, &AbstractWinCondition::OnAnyTileHitted);
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &AbstractWinCondition::OnAnyElementDestroyed);
}

// Filters by board only when both boards are known. An element without a board, or a condition
// without one, lets the event through.
bool AbstractWinCondition::IsOnOwnBoard(const Match3BoardElement* element) const {
    const BoardData* board = element ? element->Board() : nullptr;
    return !board || !Board() || board == Board();
}

void AbstractWinCondition::OnAnyTileHitted(Match3BoardPiece* piece, DefaultTile* tile) {
    if (IsOnOwnBoard(piece)) HandleOnTileHitted(piece, tile);
}
void AbstractWinCondition::OnAnyTileDetached(Match3BoardPiece* piece, DefaultTile* tile) {
    if (IsOnOwnBoard(piece)) HandleOnTileDetached(piece, tile);
}
void AbstractWinCondition::OnAnyElementDestroyed(Match3BoardElement* element) {
    if (IsOnOwnBoard(element)) HandleOnTileDestroyed(element);
}

// Takes settings and children, but not the progress: isCompleted, hasGameStarted and the
// subscriptions stay as they are here.
void AbstractWinCondition::InitWith(AbstractWinCondition* other) {
    if (!other) return;
    winConditionsSet = other->winConditionsSet;
    paused = other->paused;
    isCombined = other->isCombined;
    isOptional = other->isOptional;
    ReplaceChildren(Host(), other->Host());
}

void AbstractWinCondition::CheckWin() {
    RaiseOnConditionUpdatedStatic();
    UpdateMinimumWinRequirement();
    // Progress has been reported by now, also for a goal that isn't reached. A part of a combined
    // condition, or an optional one, stops here even when its check succeeds, so it doesn't
    // announce the win by itself.
    if (!Check() || isCombined || isOptional) return;
    RaiseOnWinChecked();
    Pause(true);
}

void AbstractWinCondition::RaiseOnWinChecked() {
    // Set before the event, so listeners already find the condition completed.
    isCompleted = true;
    OnWinChecked();
}

void AbstractWinCondition::RaiseOnConditionUpdatedStatic() {
    OnConditionUpdatedStatic(this);
}

void AbstractWinCondition::CountDownDisplay(int count) {
    if (count == 0) return;
    FlyToObjectiveWinConditionUpdateInfo info;
    // The change is negative because the display counts down: a count of 3 is sent as -3. The info
    // lives on the stack, so listeners may use the pointer only during the call.
    info.objectivesUpdated = -count;
    RaiseOnConditionUpdated(&info);
}

void AbstractWinCondition::RaiseOnConditionUpdated(AbstractWinConditionUpdateInfo* info) {
    OnConditionUpdated(this, info);
}

void AbstractWinCondition::SetObjective(int objective) {
    // A goal of 0 has nothing left to do. Other values leave the flag as it was.
    if (objective == 0) isCompleted = true;
}

// Lets the level's tweaks replace the number of a goal. The key ends with the place of this
// condition among the parts of the combined one: the third part has index 2 and reads "Destroy2".
// A condition that isn't found among such parts uses "Destroy0". Later boards keep the default, so
// they don't take the numbers of the first.
int AbstractWinCondition::GetTweaksDestroyNumber(int _defaultNumber) {
    if (Board() && Board()->IsLaterBoard()) return _defaultNumber;
    int index = 0;
    const Engine::SceneObject* parent = Host()->Parent();
    if (auto* combined = parent ? parent->GetInChildren<CombinedWinCondition>(true) : nullptr) {
        const auto& parts = combined->Conditions();
        const auto self = std::find(parts.begin(), parts.end(), Engine::Ref<AbstractWinCondition>(this));
        if (self != parts.end()) index = int(self - parts.begin());
    }
    return TweaksSystemPellwynExtensions::GetLoadedLevelIntValue(TweaksSystem::Instance(),
                                                                 "Destroy" + std::to_string(index), _defaultNumber);
}

// What it is about.

std::string AbstractWinCondition::GetCurrentStatusString() {
    return GetWinCondTypeDescription() + ": " + std::to_string(GetObjectivesLeft());
}

std::string AbstractWinCondition::GetWinCondTypeDescription() {
    if (!typeDescription.empty()) return typeDescription;
    Debug::LogError("[AbstractWinCondition] Type description is empty");
    return "EMPTY DESCRIPTION";
}

// The base is about no tile. The out parameter is cleared too, so a caller doesn't go on with an
// old pointer.
bool AbstractWinCondition::ContainsTileOf(Types::TileType, TileColorType, AbstractWinCondition*& winCondition) {
    winCondition = nullptr;
    return false;
}

Engine::Sprite* AbstractWinCondition::ThumbnailOfConditionTile() {
    Match3BoardElement* tile = GetConditionTile();
    if (!tile) return nullptr;
    // Takes the tile's own view first, then one among its children, inactive ones included, and
    // loads the view's prefab only when there is neither.
    const View* view = tile->view ? static_cast<View*>(tile->view) : tile->GetInChildren<View>(true);
    if (!view) view = AssetPath::Load<View>(tile->viewPrefab);
    return view ? view->Thumbnail() : nullptr;
}

std::vector<TileColorType> AbstractWinCondition::GetWinConditionColors() {
    std::vector<TileColorType> colors;
    for (const auto& element : GetConditionTiles()) {
        // Tiles that aren't a DefaultTile are left out, so the list can be shorter than that of
        // the tiles. A colour appears as often as its tiles do.
        if (const auto* tile = element ? Engine::As<DefaultTile>(element) : nullptr)
            colors.push_back(tile->TileColor());
    }
    return colors;
}

void AbstractWinCondition::ConfigureDisplayer(Engine::Object* objectiveDisplayer, IObjectiveDisplayerItem* item) {
    item->Configure(objectiveDisplayer, this, GetDisplayerThumbnail());
}

// Goes from near to far: a provider among the parents, then that of its own board, then that of
// the current board. Callers must expect null.
BoardDataProvider* AbstractWinCondition::Provider() const {
    if (auto* provider = GetInParents<BoardDataProvider>()) return provider;
    const BoardData* board = Board() ? Board() : BoardData::Current();
    return board ? board->Provider() : nullptr;
}

DefaultTile* AbstractWinCondition::MakeConditionTile(Types::TileType tileType, TileColorType tileColor) const {
    DefaultTile* tile = Provider() ? Provider()->GetTile(tileType, tileColor) : nullptr;
    if (!tile) {
        Debug::Log("Error trying instantiate Condition Tile");
        return nullptr;
    }
    tile->Host()->SetName("TileWinCondition");
    tile->Host()->SetParent(Host());
    // The tile only stands for the goal, so it is switched off, and it hangs below this condition
    // rather than in a cell of the board.
    tile->Host()->SetActive(false);
    return tile;
}

// Gathers every tile that suits and then picks one of them. Cells that are retained or have no
// tile are passed over, so the given function gets neither a null cell nor a null tile.
DefaultTile* AbstractWinCondition::GetRandomTile(
    const std::function<bool(Match3BoardPiece*, DefaultTile*)>& suits) const {
    TileList found;
    if (!Board()) return nullptr;
    Board()->ApplyActionToAll([&](Match3BoardPiece* cell) {
        DefaultTile* tile = cell && !cell->IsRetained() ? cell->Tile() : nullptr;
        if (tile && suits(cell, tile)) found.push_back(tile);
    });
    return VZ3Utils::GetRandomElement(found);
}

}  // namespace Gemvale::Core::Data::Condition
