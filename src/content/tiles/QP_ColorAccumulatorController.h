#pragma once

#include "core/UseFramework.h"
#include "elements/effects/ObjectiveDestroyerRules.h"
#include "matching/BoardPiecesBoardController.h"

class QP_ColorAccumulatorTile;

// Hands the colours to the board's sacks: of each colour only one collects, the next when that one is full or gone. The
// order of its cells is that in which they have their turn.
class QP_ColorAccumulatorController : public BoardPiecesBoardController {
public:
    using Accumulators = std::vector<Engine::Ref<QP_ColorAccumulatorTile>>;

    void OnCreate() override;
    void OnDestroy() override;

    const Accumulators& GetActiveAccumulators() const { return activeAccumulators; }

private:
    void HandleOnStartBoard(BoardData* board);
    void HandleOnStartElementDestroy(Match3BoardElement* element);
    void HandleOnEndElementDestroy(Match3BoardElement* element);
    void ActivateColorAcumulators();
    // None when no sack takes the tile now.
    QP_ColorAccumulatorTile* SackFor(const DefaultTile* tile);

    Accumulators activeAccumulators;
    Accumulators inactiveAccumulators;  // that have free places, and wait
    bool gameStarted = false;

    BOOST_DESCRIBE_CLASS(QP_ColorAccumulatorController, (BoardPiecesBoardController), (), (), ())
};

// A goal that asks for full sacks: tiles that one of them takes.
class QP_TileColorAccumulatorObjectiveDestroyerRule : public TileObjectiveDestroyerRule {
public:
    bool IsValidTile(const DefaultTile* tile) override;

    std::vector<TileColorType> GetValidColors() const;

private:
    BOOST_DESCRIBE_CLASS(QP_TileColorAccumulatorObjectiveDestroyerRule, (TileObjectiveDestroyerRule), (), (), ())
};
