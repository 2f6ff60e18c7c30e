/*
 * Counts goals that are met by wearing layers off tiles or cells. While enabled, a condition
 * listens to a static event of the layered elements, filters what it hears by pause, board and
 * kind, then lowers its counter, moves the display and calls CheckWin. The counter runs from the
 * target down to 0, so a target that comes through InitWith has to be there before InitComponent
 * uses it. The two cell goals share this path in a base class and differ in which layers count and
 * how the counter starts.
 */
#include "board/conditions/LayerWinConditions.h"

#include <algorithm>

#include "board/spawning/BoardDataProvider.h"
#include "core/Debug.h"
#include "elements/LayeredBoardPiece.h"
#include "elements/tiles/LayeredTile.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(DestroyTileLayerWinCondition)
REGISTER_CLASS(AbstractBoardPieceLayerWinCondition)
REGISTER_CLASS(HitBoardPieceWinCondition)
REGISTER_CLASS(DestroyBoardPieceLayerWinCondition)

// --- Layers of tiles -------------------------------------------------------------------------------------------------

void DestroyTileLayerWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    // The event belongs to the class, not to one tile, so the handler has to sort out layers lost
    // on other boards.
    LayeredTile::OnTileLayerDestroyed.Add(this, &DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed);
}

void DestroyTileLayerWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    // Must name the same object and method as Add, or the event would go on calling this condition
    // after it is disabled.
    LayeredTile::OnTileLayerDestroyed.Remove(this, &DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed);
}

void DestroyTileLayerWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    CurrentTileLayersLeft = MinTileLayersToDestroy;
}

// The counter isn't copied here: InitComponent fills it from the target. A source of another class
// gives only what the base class takes from it.
void DestroyTileLayerWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<DestroyTileLayerWinCondition*>(other);
    if (!source) return;
    MinTileLayersToDestroy = source->MinTileLayersToDestroy;
    tileType = source->tileType;
    tileColor = source->tileColor;
    layerNum = source->layerNum;
}

void DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed(LayeredTile* tile, int layerNum) {
    if (paused || !IsOnOwnBoard(tile) || !IsValidTile(tile, layerNum)) return;
    // The display gets the change in whole numbers: from 3 to 2 it is 1. At 0 the counter is held,
    // so a further layer sends 0.
    const int before = GetObjectivesLeft();
    CurrentTileLayersLeft = std::max(CurrentTileLayersLeft - 1, 0.0f);
    CountDownDisplay(before - GetObjectivesLeft());
    CheckWin();
}

bool DestroyTileLayerWinCondition::IsValidTile(DefaultTile* tile, int layerNum) const {
    // The parameter hides the field of the same name, hence this->. With the field at 1, a layer
    // reported as 2 or 0 doesn't count.
    return tile && tile->TileType() == tileType && tile->TileColor() == tileColor && layerNum == this->layerNum;
}

std::string DestroyTileLayerWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Destroy {0} Tiles of type: {1}", MinTileLayersToDestroy, Engine::NameOf(tileType));
}
std::string DestroyTileLayerWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

Match3BoardElement* DestroyTileLayerWinCondition::GetConditionTile() {
    if (!cachedTile) cachedTile = MakeConditionTile(tileType, tileColor);
    return cachedTile;
}

// --- Layers of cells -------------------------------------------------------------------------------------------------

void AbstractBoardPieceLayerWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Add(
        this, &AbstractBoardPieceLayerWinCondition::HandleOnBoardPieceLayerDestroyed);
}

void AbstractBoardPieceLayerWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Remove(
        this, &AbstractBoardPieceLayerWinCondition::HandleOnBoardPieceLayerDestroyed);
}

void AbstractBoardPieceLayerWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<AbstractBoardPieceLayerWinCondition*>(other);
    if (!source) return;
    MinBoardPieceLayerToDestroy = source->MinBoardPieceLayerToDestroy;
    boardPieceType = source->boardPieceType;
}

void AbstractBoardPieceLayerWinCondition::SetObjective(int objective) {
    AbstractWinCondition::SetObjective(objective);
    // Target and counter are set together, so the goal begins anew: an objective of 12 leaves all
    // 12 layers to do.
    CurrentBoardPieceLayersLeft = MinBoardPieceLayerToDestroy = float(objective);
}

void AbstractBoardPieceLayerWinCondition::HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int layerNum) {
    // A layer lost during a pause isn't made up for later. CountsLayer is where each derived goal
    // decides.
    if (paused || !IsOnOwnBoard(piece) || !CountsLayer(piece, layerNum)) return;
    const int before = GetObjectivesLeft();
    CurrentBoardPieceLayersLeft = std::max(CurrentBoardPieceLayersLeft - 1, 0.0f);
    CountDownDisplay(before - GetObjectivesLeft());
    CheckWin();
}

std::string AbstractBoardPieceLayerWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Destroy {0} Board Pieces of type: {1}", MinBoardPieceLayerToDestroy,
                          Engine::NameOf(boardPieceType));
}
std::string AbstractBoardPieceLayerWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

Match3BoardElement* AbstractBoardPieceLayerWinCondition::GetConditionTile() {
    if (cachedBoardPiece) return cachedBoardPiece;
    BoardDataProvider* provider = Provider();
    // A failure isn't remembered, so the next call tries again; callers must be ready for null.
    if (!provider || !provider->HasBoardPieceOfType(boardPieceType)) {
        Debug::Log("Error trying instantiate Condition Board Piece");
        return nullptr;
    }
    cachedBoardPiece = provider->GetBoardPiece(boardPieceType);
    cachedBoardPiece->Host()->SetName("BoardPieceWinCondition");
    // Hung under the condition and switched off, so the piece stays with its owner without being
    // active in the scene.
    cachedBoardPiece->Host()->SetParent(Host());
    cachedBoardPiece->Host()->SetActive(false);
    return cachedBoardPiece;
}

void HitBoardPieceWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    // A second call in mid-level keeps the progress: with a target of 20 and 5 left it stays at 5,
    // while a counter of 0 is filled up to 20.
    if (CurrentBoardPieceLayersLeft <= 0) CurrentBoardPieceLayersLeft = MinBoardPieceLayerToDestroy;
}

bool HitBoardPieceWinCondition::IsValidBoardPiece(Match3BoardPiece* piece) const {
    return piece && piece->boardPieceType == boardPieceType;
}

Match3BoardElement* HitBoardPieceWinCondition::GetRandomElementTarget() {
    return GetRandomTile([this](Match3BoardPiece* cell, DefaultTile*) { return IsValidBoardPiece(cell); });
}

void DestroyBoardPieceLayerWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    // Starts from the full target on every call, whatever the counter held before.
    CurrentBoardPieceLayersLeft = MinBoardPieceLayerToDestroy;
}

void DestroyBoardPieceLayerWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractBoardPieceLayerWinCondition::InitWith(other);
    const auto* source = dynamic_cast<DestroyBoardPieceLayerWinCondition*>(other);
    if (!source) return;
    layerNum = source->layerNum;
}

bool DestroyBoardPieceLayerWinCondition::IsValidBoardPiece(Match3BoardPiece* piece, int layerNum) const {
    // For a cell whose losses are reported as 2, 1 and 0, a layerNum of 1 counts the second one
    // only.
    return piece && piece->boardPieceType == boardPieceType && layerNum == this->layerNum;
}

}  // namespace Gemvale::Core::Data::Condition
