#pragma once

#include "board/conditions/AbstractWinCondition.h"

namespace Gemvale::Core::Data::Condition {

// Strip layered tiles of a kind down to a layer, so many times.
class DestroyTileLayerWinCondition : public AbstractWinCondition {
public:
    float MinTileLayersToDestroy = 0;
    Types::TileType tileType = Types::TileType::NORMAL;
    TileColorType tileColor = TileColorType::None;
    int layerNum = 0;
    float CurrentTileLayersLeft = 0;

    void OnEnable() override;
    void OnDisable() override;
    void InitComponent() override;
    bool Check() override { return CurrentTileLayersLeft <= 0; }
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return int(CurrentTileLayersLeft); }
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override { return {GetConditionTile()}; }
    virtual bool IsValidTile(DefaultTile* tile, int layerNum) const;

protected:
    void HandleOnTileLayerDestroyed(LayeredTile* tile, int layerNum);

    Engine::Ref<DefaultTile> cachedTile;

private:
    BOOST_DESCRIBE_CLASS(DestroyTileLayerWinCondition, (AbstractWinCondition),
                         (MinTileLayersToDestroy, tileType, tileColor, layerNum, CurrentTileLayersLeft), (), ())
};

// Take so many layers off the cells of a kind.
class HitBoardPieceWinCondition : public AbstractWinCondition {
public:
    float MinBoardPieceLayerToDestroy = 0;
    BoardPieceType boardPieceType = BoardPieceType::DEFAULT;
    float CurrentBoardPieceLayersLeft = 0;

    void OnEnable() override;
    void OnDisable() override;
    void InitComponent() override;
    bool Check() override { return CurrentBoardPieceLayersLeft <= 0; }
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return int(CurrentBoardPieceLayersLeft); }
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override { return {GetConditionTile()}; }
    Match3BoardElement* GetRandomElementTarget() override;
    virtual bool IsValidBoardPiece(Match3BoardPiece* piece) const;

protected:
    virtual void HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int layerNum);
    void CountLayer();

    Engine::Ref<Match3BoardPiece> cachedBoardPiece;

private:
    BOOST_DESCRIBE_CLASS(HitBoardPieceWinCondition, (AbstractWinCondition),
                         (MinBoardPieceLayerToDestroy, boardPieceType, CurrentBoardPieceLayersLeft), (), ())
};

// Of each cell only the layer counts that leaves it with a certain health.
class DestroyBoardPieceLayerWinCondition : public HitBoardPieceWinCondition {
public:
    int layerNum = 0;

    using HitBoardPieceWinCondition::IsValidBoardPiece;
    virtual bool IsValidBoardPiece(Match3BoardPiece* piece, int layerNum) const;
    Match3BoardElement* GetRandomElementTarget() override { return nullptr; }

protected:
    void HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int layerNum) override;

private:
    BOOST_DESCRIBE_CLASS(DestroyBoardPieceLayerWinCondition, (HitBoardPieceWinCondition), (layerNum), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
