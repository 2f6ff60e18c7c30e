/*
 * Counts tiles that are destroyed, hit or taken off the board until enough of the wanted sort are
 * gone. One family describes the wanted tile by type and colour, the other by a template tile. In
 * both, an event handler filters the tile, raises CurrentTiles and then calls CheckWin, so the
 * count is up to date whenever Check compares it with MinTiles. The first family also tells the
 * display about each counted tile and stops counting once isCompleted is set.
 */
#include "board/conditions/DestroyTileWinCondition.h"

#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(DestroyTileWinCondition)
REGISTER_CLASS(RemoveTileWinCondition)
REGISTER_CLASS(HitWinCondition)
REGISTER_CLASS(DestroyTilePrefabWinCondition)
REGISTER_CLASS(RemoveTilePrefabWinCondition)

bool DestroyTileWinConditionUpdateInfo::ShouldFlyObjective() const {
    // An info without a tile may still fly, as long as it has something to fly; a tile that is
    // given can refuse.
    return FlyToObjectiveWinConditionUpdateInfo::ShouldFlyObjective() && (!tile || tile->FliesToObjective());
}

// --- Tiles of a kind -------------------------------------------------------------------------------------------------

bool DestroyTileWinCondition::IsOfKind(const DefaultTile* tile) const {
    // A check that is switched off lets everything through. With the default settings a NORMAL
    // tile of whatever colour fits, and with both checks off each tile does.
    return tile && (!CheckTileType || tile->TileType() == TileType) &&
           (!CheckTileColor || tile->TileColor() == TileColor);
}

// A ready-made match that was broken up before play has left tiles that never counted as there.
bool DestroyTileWinCondition::IsCorrectTile(const DefaultTile* tile) const {
    return IsOfKind(tile) && tile->Initialized();
}

void DestroyTileWinCondition::HandleOnTileDestroyed(Match3BoardElement* element) {
    auto* tile = element ? Engine::As<DefaultTile>(element) : nullptr;
    // A tile destroyed during a pause is not made up for later. Check sets isCompleted, so tiles
    // that go after the goal is reached leave CurrentTiles alone.
    if (isCompleted || paused || !tile || !IsCorrectTile(tile)) return;
    // Raised before the event goes out, so a listener asking GetObjectivesLeft gets the new
    // number: with 3 of 10 counted before, it reads 6.
    CurrentTiles++;
    DestroyTileWinConditionUpdateInfo info;
    // Without a view there is nothing to fly, yet the tile counts and the listeners still get
    // their -1.
    if (tile->view) info.flyTransform = tile->view->Host();
    info.shadowSprite = GetDisplayerThumbnail();
    info.objectivesUpdated = -1;
    info.tile = tile;
    // The info lives on the stack of this call, so a listener has to copy what it needs and must
    // not keep the pointer.
    RaiseOnConditionUpdated(&info);
    CheckWin();
}

bool DestroyTileWinCondition::Check() {
    if (CurrentTiles < MinTiles) return false;
    // Asking has a lasting effect: from here on the handlers ignore further tiles. With MinTiles
    // at 0 this happens at the first call.
    isCompleted = true;
    return true;
}

void DestroyTileWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<DestroyTileWinCondition*>(other);
    // A template of another kind passes on only what the base class takes over. The count so far
    // is not copied, so the new goal does not inherit progress.
    if (!source) return;
    TileType = source->TileType;
    TileColor = source->TileColor;
    TileGroup = source->TileGroup;
    MinTiles = source->MinTiles;
    CheckTileColor = source->CheckTileColor;
    CheckTileType = source->CheckTileType;
}

void DestroyTileWinCondition::SetObjective(int objective) {
    AbstractWinCondition::SetObjective(objective);
    // Only 0 starts the count afresh. Other values keep it: with 4 tiles counted, an objective of
    // 12 leaves 8 to go.
    if (objective == 0) CurrentTiles = 0;
    MinTiles = objective;
}

std::string DestroyTileWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Tiles of Custom Type {0}", MinTiles);
}
std::string DestroyTileWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

bool DestroyTileWinCondition::ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                                             AbstractWinCondition*& winCondition) {
    // Set whatever the answer is, so callers have to go by the returned value and not by this
    // pointer.
    winCondition = this;
    return (!CheckTileType || tileType == TileType) && (!CheckTileColor || tileColor == TileColor);
}

Match3BoardElement* DestroyTileWinCondition::GetConditionTile() {
    // Made once, from the TileType and TileColor of that moment, so these have to be set before
    // the first call. If no tile could be made, the next call tries again.
    if (!cachedTile) {
        cachedTile = MakeConditionTile(TileType, TileColor);
        if (cachedTile) cachedTile->SetLocalPosition({1000, 1000, 1000});
    }
    return cachedTile;
}

Engine::Sprite* DestroyTileWinCondition::GetDisplayerThumbnail() {
    return ThumbnailOfConditionTile();
}

Match3BoardElement* DestroyTileWinCondition::GetRandomElementTarget() {
    return GetRandomTile([this](Match3BoardPiece*, DefaultTile* tile) {
        // Leaves out tiles that are already on their way out, held or moving, so that the chosen
        // one can still be acted on where it stands.
        return !tile->sourceDestroy && !tile->IsDestroying() && !tile->IsRetained() && !tile->IsMoving() &&
               IsCorrectTile(tile);
    });
}

void HitWinCondition::HandleOnTileHitted(Match3BoardPiece*, DefaultTile* tile) {
    // Uses IsOfKind and not IsCorrectTile, so a tile that was never initialised counts when hit.
    if (isCompleted || !IsOfKind(tile)) return;
    CurrentTiles++;
    CountDownDisplay(1);
    CheckWin();
}

Match3BoardElement* HitWinCondition::GetRandomElementTarget() {
    return GetRandomTile([this](Match3BoardPiece*, DefaultTile* tile) { return IsOfKind(tile); });
}

// --- Tiles like a template -------------------------------------------------------------------------------------------

void DestroyTilePrefabWinCondition::HandleOnTileDestroyed(Match3BoardElement* element) {
    Count(element ? Engine::As<DefaultTile>(element) : nullptr);
}

void DestroyTilePrefabWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<DestroyTilePrefabWinCondition*>(other);
    if (!source) return;
    tilePrefab = source->tilePrefab;
    MinTiles = source->MinTiles;
    CheckTileColor = source->CheckTileColor;
    CheckTileType = source->CheckTileType;
}

bool DestroyTilePrefabWinCondition::IsCorrectTile(const DefaultTile* tile) const {
    // The class has to be the very same: a tile of a class derived from the template's does not
    // fit. Without a template nothing counts.
    return tile && tilePrefab && &tile->Class() == &tilePrefab->Class() &&
           (!CheckTileType || tile->TileType() == tilePrefab->TileType()) &&
           (!CheckTileColor || tile->TileColor() == tilePrefab->TileColor());
}

void DestroyTilePrefabWinCondition::Count(const DefaultTile* tile) {
    if (!IsCorrectTile(tile)) return;
    // Counting goes on after the goal is reached, which is why Check compares with >= and not with
    // equality.
    CurrentTiles++;
    Debug::Log("[DestroyTileWinCondition] CurrentTiles: ", CurrentTiles);
    CheckWin();
}

bool DestroyTilePrefabWinCondition::Check() {
    // Worked out anew each time; unlike DestroyTileWinCondition, this goal does not set
    // isCompleted here.
    const bool isReached = CurrentTiles >= MinTiles;
    Debug::Log("[DestroyTileWinCondition] Check Condition: ", isReached);
    return isReached;
}

std::string DestroyTilePrefabWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Tiles of Custom Type {0}", MinTiles);
}
std::string DestroyTilePrefabWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}
Match3BoardElement* DestroyTilePrefabWinCondition::GetConditionTile() {
    // This is the template itself and not a copy, so a caller that changes it changes what counts
    // from then on.
    return tilePrefab;
}

}  // namespace Gemvale::Core::Data::Condition
