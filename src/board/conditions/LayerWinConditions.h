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
    // The share that is still to do.
    float CalculateObjectiveProgress() override { return Share(CurrentTileLayersLeft, MinTileLayersToDestroy); }
    void InitWith(AbstractWinCondition* other) override;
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

// What the goals share that count the layers of cells.
class AbstractBoardPieceLayerWinCondition : public AbstractWinCondition {
public:
    float MinBoardPieceLayerToDestroy = 0;
    BoardPieceType boardPieceType = BoardPieceType::DEFAULT;
    float CurrentBoardPieceLayersLeft = 0;

    void OnEnable() override;
    void OnDisable() override;
    bool Check() override { return CurrentBoardPieceLayersLeft <= 0; }
    // The share that is still to do.
    float CalculateObjectiveProgress() override {
        return Share(CurrentBoardPieceLayersLeft, MinBoardPieceLayerToDestroy);
    }
    void SetObjective(int objective) override;
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return int(CurrentBoardPieceLayersLeft); }
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override { return {GetConditionTile()}; }

protected:
    // Whether the layer counts whose loss has left the cell with this health.
    virtual bool CountsLayer(Match3BoardPiece* piece, int layerNum) const = 0;
    void HandleOnBoardPieceLayerDestroyed(Match3BoardPiece* piece, int layerNum);

    Engine::Ref<Match3BoardPiece> cachedBoardPiece;

private:
    BOOST_DESCRIBE_CLASS(AbstractBoardPieceLayerWinCondition, (AbstractWinCondition),
                         (MinBoardPieceLayerToDestroy, boardPieceType, CurrentBoardPieceLayersLeft), (), ())
};

// Take so many layers off the cells of a kind.
class HitBoardPieceWinCondition : public AbstractBoardPieceLayerWinCondition {
public:
    // A counter that the level has set stands; else it starts at the target.
    void InitComponent() override;
    Match3BoardElement* GetRandomElementTarget() override;
    virtual bool IsValidBoardPiece(Match3BoardPiece* piece) const;

protected:
    bool CountsLayer(Match3BoardPiece* piece, int /*layerNum*/) const override { return IsValidBoardPiece(piece); }

private:
    BOOST_DESCRIBE_CLASS(HitBoardPieceWinCondition, (AbstractBoardPieceLayerWinCondition), (), (), ())
};

// Of each cell only the layer counts that leaves it with a certain health.
class DestroyBoardPieceLayerWinCondition : public AbstractBoardPieceLayerWinCondition {
public:
    int layerNum = 0;

    void InitComponent() override;
    void InitWith(AbstractWinCondition* other) override;
    virtual bool IsValidBoardPiece(Match3BoardPiece* piece, int layerNum) const;

protected:
    bool CountsLayer(Match3BoardPiece* piece, int layerNum) const override {
        return IsValidBoardPiece(piece, layerNum);
    }

private:
    BOOST_DESCRIBE_CLASS(DestroyBoardPieceLayerWinCondition, (AbstractBoardPieceLayerWinCondition), (layerNum), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
