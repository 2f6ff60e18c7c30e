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
REGISTER_CLASS(HitBoardPieceWinCondition)
REGISTER_CLASS(DestroyBoardPieceLayerWinCondition)

// --- Layers of tiles -------------------------------------------------------------------------------------------------

void DestroyTileLayerWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    LayeredTile::OnTileLayerDestroyed.Add(this, &DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed);
}

void DestroyTileLayerWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    LayeredTile::OnTileLayerDestroyed.Remove(this, &DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed);
}

void DestroyTileLayerWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    CurrentTileLayersLeft = MinTileLayersToDestroy;
}

void DestroyTileLayerWinCondition::HandleOnTileLayerDestroyed(LayeredTile* tile, int layerNum) {
    if (paused || !IsOnOwnBoard(tile) || !IsValidTile(tile, layerNum)) return;
    CurrentTileLayersLeft = std::max(CurrentTileLayersLeft - 1, 0.0f);
    CheckWin();
}

bool DestroyTileLayerWinCondition::IsValidTile(DefaultTile* tile, int layerNum) const {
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

void HitBoardPieceWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Add(this,
                                                      &HitBoardPieceWinCondition::HandleOnBoardPieceLayerDestroyed);
}

void HitBoardPieceWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Remove(this,
                                                         &HitBoardPieceWinCondition::HandleOnBoardPieceLayerDestroyed);
}

void HitBoardPieceWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    CurrentBoardPieceLayersLeft = MinBoardPieceLayerToDestroy;
}

void HitBoardPieceWinCondition::HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int) {
    if (!paused && IsOnOwnBoard(piece) && IsValidBoardPiece(piece)) CountLayer();
}

void HitBoardPieceWinCondition::CountLayer() {
    CurrentBoardPieceLayersLeft = std::max(CurrentBoardPieceLayersLeft - 1, 0.0f);
    CheckWin();
}

bool HitBoardPieceWinCondition::IsValidBoardPiece(Match3BoardPiece* piece) const {
    return piece && piece->boardPieceType == boardPieceType;
}

std::string HitBoardPieceWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Destroy {0} Board Pieces of type: {1}", MinBoardPieceLayerToDestroy,
                          Engine::NameOf(boardPieceType));
}
std::string HitBoardPieceWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

Match3BoardElement* HitBoardPieceWinCondition::GetConditionTile() {
    if (cachedBoardPiece) return cachedBoardPiece;
    BoardDataProvider* provider = Provider();
    if (!provider || !provider->HasBoardPieceOfType(boardPieceType)) {
        Debug::Log("Error trying instantiate Condition Board Piece");
        return nullptr;
    }
    cachedBoardPiece = provider->GetBoardPiece(boardPieceType);
    cachedBoardPiece->Host()->SetName("BoardPieceWinCondition");
    cachedBoardPiece->Host()->SetParent(Host());
    cachedBoardPiece->Host()->SetActive(false);
    return cachedBoardPiece;
}

Match3BoardElement* HitBoardPieceWinCondition::GetRandomElementTarget() {
    return GetRandomTile([this](Match3BoardPiece* cell, DefaultTile*) { return IsValidBoardPiece(cell); });
}

bool DestroyBoardPieceLayerWinCondition::IsValidBoardPiece(Match3BoardPiece* piece, int layerNum) const {
    return IsValidBoardPiece(piece) && layerNum == this->layerNum;
}

void DestroyBoardPieceLayerWinCondition::HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int layerNum) {
    if (!paused && IsOnOwnBoard(piece) && IsValidBoardPiece(piece, layerNum)) CountLayer();
}

}  // namespace Gemvale::Core::Data::Condition
