#pragma once

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/DestroyTileWinCondition.h"
#include "board/conditions/LayerWinConditions.h"
#include "core/UseFramework.h"
#include "engine/drawing/Sprite.h"

class QP_ColorAccumulatorTile;

// Destroy so many tiles of a kind; how many can be tuned for each level.
class QP_DestroyTileWinCondition : public DestroyTileWinCondition {
public:
    void InitComponent() override;
    std::string GetLevelType(AbstractLoseCondition* loseCondition) override;
    void ConfigureDestroyNumber() override;

private:
    BOOST_DESCRIBE_CLASS(QP_DestroyTileWinCondition, (DestroyTileWinCondition), (), (), ())
};

// Free so many tiles from what covers them.
class QP_DestroyNormalBlockerTileWinCondition : public QP_DestroyTileWinCondition {
    BOOST_DESCRIBE_CLASS(QP_DestroyNormalBlockerTileWinCondition, (QP_DestroyTileWinCondition), (), (), ())
};

// Fill so many sacks.
class QP_DestroyColorAccumulatorTileWinCondition : public QP_DestroyTileWinCondition {
public:
    std::vector<Engine::Ref<QP_ColorAccumulatorTile>> allColorAccumulatorTiles;  // that aren't full yet

    void OnCreate() override;
    Match3BoardElement* GetConditionTile() override;

private:
    void Track(QP_ColorAccumulatorTile* sack);
    void Forget(QP_ColorAccumulatorTile* sack);

    BOOST_DESCRIBE_CLASS(QP_DestroyColorAccumulatorTileWinCondition, (QP_DestroyTileWinCondition), (), (), ())
};

// All of several goals.
class QP_CombinedWinCondition : public CombinedWinCondition {
public:
    std::string GetLevelType(AbstractLoseCondition* loseCondition) override;
    // Of the first part, in an order drawn anew each time, that has one.
    Match3BoardElement* GetRandomElementTarget() override;

private:
    BOOST_DESCRIBE_CLASS(QP_CombinedWinCondition, (CombinedWinCondition), (), (), ())
};

// Wear so many layers off the floor: the moss.
class QP_HitBoardPieceWinCondition : public HitBoardPieceWinCondition {
public:
    Engine::Ref<Engine::Sprite> thumbnail;

    Engine::Sprite* GetDisplayerThumbnail() override { return thumbnail; }
    // The display asks before play has begun.
    void ConfigureDestroyNumber() override;

private:
    BOOST_DESCRIBE_CLASS(QP_HitBoardPieceWinCondition, (HitBoardPieceWinCondition), (thumbnail), (), ())
};

// Strike so many tiles of a kind, whether they break or not.
class QP_HitTileWinCondition : public HitWinCondition {
    BOOST_DESCRIBE_CLASS(QP_HitTileWinCondition, (HitWinCondition), (), (), ())
};
