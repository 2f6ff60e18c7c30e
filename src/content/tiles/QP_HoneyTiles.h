#pragma once

#include "content/tiles/QP_BlockerTiles.h"
#include "content/tiles/QP_DefaultBoardPiece.h"
#include "elements/effects/ObjectiveDestroyerRules.h"

// A pot that pours honey over the honey cells around it when it breaks: the fuller it was, the farther.
class QP_HoneyTile : public QP_LayeredBlockerTile {
public:
    void InitComponent(bool forceInit) override;
    int HoneyLevel() const { return honeyLevel; }

private:
    int honeyLevel = 0;

    BOOST_DESCRIBE_CLASS(QP_HoneyTile, (QP_LayeredBlockerTile), (), (), ())
};

// A cell that can be covered with honey. Every tile that is destroyed on it takes a layer along. Its health is one more
// than its layers.
class QP_HoneyBoardPiece : public QP_DefaultBoardPiece {
public:
    static inline Engine::Event<Match3BoardPiece*> OnAnyHoneyHit;

    void ElementAffectedBy(AbstractDestroyElementEffect* effect) override;
    void RaiseEventTileDestroyed(DefaultTile* destroyedTile) override;

    void HitHoneyBoardPiece();
    void AddLayer();

private:
    void UpdateRenderer(bool increment);

    BOOST_DESCRIBE_CLASS(QP_HoneyBoardPiece, (QP_DefaultBoardPiece), (), (), ())
};

// Sends the butterfly to a honey pot, or else to a cell that still has honey.
class QP_HoneyBoardPieceObjectiveDestroyerRule : public BoardPieceObjectiveDestroyerRule {
public:
    bool IsValidBoardPiece(const Match3BoardPiece* boardPiece) override;
    Match3BoardPiece* GetTargetBoardPiece(const BoardPieceList& filteredBoardPieces) override;

private:
    BOOST_DESCRIBE_CLASS(QP_HoneyBoardPieceObjectiveDestroyerRule, (BoardPieceObjectiveDestroyerRule), (), (), ())
};
