#include "content/tiles/QP_HoneyTiles.h"

#include "content/views/QP_BoardPieceViews.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_HoneyTile)
REGISTER_CLASS(QP_HoneyBoardPiece)
REGISTER_CLASS(QP_HoneyBoardPieceObjectiveDestroyerRule)

namespace {

bool HasPot(const Match3BoardPiece* cell) {
    return cell->Tile() && cell->Tile()->TileType() == TileType::HONEY;
}

}  // namespace

void QP_HoneyTile::InitComponent(bool forceInit) {
    const bool first = !initialized || forceInit;
    QP_LayeredBlockerTile::InitComponent(forceInit);
    if (first) honeyLevel = health;
}

void QP_HoneyBoardPiece::RaiseEventTileDestroyed(DefaultTile* destroyedTile) {
    QP_DefaultBoardPiece::RaiseEventTileDestroyed(destroyedTile);
    HitHoneyBoardPiece();
}

// What effects don't destroy doesn't protect the honey below it.
void QP_HoneyBoardPiece::ElementAffectedBy(AbstractDestroyElementEffect* effect) {
    QP_DefaultBoardPiece::ElementAffectedBy(effect);
    const DefaultTile* here = Tile();
    if (!here || here->TileType() == TileType::DROPPER || here->TileType() == TileType::COLLECTIBLE)
        HitHoneyBoardPiece();
}

void QP_HoneyBoardPiece::HitHoneyBoardPiece() {
    if (health <= 1) return;
    health--;
    UpdateRenderer(false);
    OnAnyHoneyHit(this);
}

void QP_HoneyBoardPiece::AddLayer() {
    health++;
    UpdateRenderer(true);
}

void QP_HoneyBoardPiece::UpdateRenderer(bool increment) {
    auto* honey = view ? Engine::As<QP_HoneyBoardPieceView>(view) : nullptr;
    if (!honey) return;
    if (increment) {
        honey->PutHoney();
    } else {
        honey->RemoveHoney();
    }
}

// Where the butterfly goes

bool QP_HoneyBoardPieceObjectiveDestroyerRule::IsValidBoardPiece(const Match3BoardPiece* boardPiece) {
    return BoardPieceObjectiveDestroyerRule::IsValidBoardPiece(boardPiece) &&
           dynamic_cast<const QP_HoneyBoardPiece*>(boardPiece) && (boardPiece->Health() > 1 || HasPot(boardPiece));
}

Match3BoardPiece* QP_HoneyBoardPieceObjectiveDestroyerRule::GetTargetBoardPiece(
    const BoardPieceList& filteredBoardPieces) {
    BoardPieceList pots;
    for (const auto& cell : filteredBoardPieces) {
        if (HasPot(cell)) pots.push_back(cell);
    }
    return BoardPieceObjectiveDestroyerRule::GetTargetBoardPiece(pots.empty() ? filteredBoardPieces : pots);
}
