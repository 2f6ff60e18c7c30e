#include "content/views/QP_BoardAnimations.h"

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/rules/MatchRuleBase.h"

REGISTER_CLASS(QP_BoardAnimations)

void QP_BoardAnimations::OnStart() {
    BoardAnimations::OnStart();
    MatchRuleBase::OnMatchRuleRaised.Add(this, &QP_BoardAnimations::HandleOnMatchRuleRaised);
}

void QP_BoardAnimations::OnDestroy() {
    MatchRuleBase::OnMatchRuleRaised.Remove(this, &QP_BoardAnimations::HandleOnMatchRuleRaised);
    BoardAnimations::OnDestroy();
}

void QP_BoardAnimations::HandleOnMatchRuleRaised(MatchRuleBase* /*rule*/, const TileList& tiles) {
    if (tiles.size() < 4) return;
    for (const auto& tile : tiles) {
        const DefaultTile* gone = tile.Readable();
        Match3BoardPiece* cell = !gone ? nullptr : gone->BoardPiece() ? gone->BoardPiece() : gone->DetachedBoardPiece();
        if (cell) cell->TurnTileDestroyedBackground();
    }
}
