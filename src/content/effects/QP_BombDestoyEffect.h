#pragma once

#include <map>

#include "core/UseFramework.h"
#include "elements/effects/SquareDestroyElementEffect.h"

// A round blast. It runs outward ring by ring, and the tiles around it give way.
class QP_BombDestoyEffect : public SquareDestroyElementEffect {
public:
    float soundDelay = 0;  // so that it is heard when it is seen to burst

    void GetAffectedElements() override;
    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;
    void RetainAffectedElements() override {}
    Engine::Routine DestroyAffectedElementsDelayed() override;
    Engine::Routine ShockwaveAffectedElementsDelayed() override;

protected:
    void Reach(int ring, Match3BoardPiece* cell, DefaultTile* tile);

    std::map<int, BoardPieceList> affectedElementsByLevel;
    std::map<int, TileList> affectedTilesByLevel;  // what can be destroyed in each ring
    bool destroying = false;

private:
    BOOST_DESCRIBE_CLASS(QP_BombDestoyEffect, (SquareDestroyElementEffect), (soundDelay), (), ())
};

// The blast of a full sack: a full square, whose tiles nobody else may touch meanwhile.
class QP_ColorAccumulatorDestroyEffect : public QP_BombDestoyEffect {
public:
    void GetAffectedElements() override;

private:
    BOOST_DESCRIBE_CLASS(QP_ColorAccumulatorDestroyEffect, (QP_BombDestoyEffect), (), (), ())
};
