/*
 * Declares the goals that count tiles, each with a wanted number, a running count and switches for
 * what is compared. DestroyTileWinCondition compares type and colour, and its subclasses reuse
 * that with another name or another event. DestroyTilePrefabWinCondition compares with a template
 * tile, and its subclass moves the counting from destruction to detachment. Progress and what is
 * left both come from CurrentTiles and MinTiles, so these two must stay in step with the events.
 */
#pragma once

#include "board/conditions/AbstractWinCondition.h"

namespace Gemvale::Core::Data::Condition {

// A destroyed tile has been counted.
class DestroyTileWinConditionUpdateInfo : public FlyToObjectiveWinConditionUpdateInfo {
public:
    // May be null; whether something flies then depends on flyTransform alone.
    Engine::Ref<DefaultTile> tile;

    bool ShouldFlyObjective() const override;
};

// Destroy so many tiles of a kind.
class DestroyTileWinCondition : public AbstractWinCondition {
public:
    // Compared only while CheckTileType is on, but used for the condition tile in either case.
    Types::TileType TileType = Types::TileType::NORMAL;
    TileColorType TileColor = TileColorType::None;
    // Plays no part in the counting; it is only handed out by GetTileColorGroup.
    int TileGroup = -1;
    int MinTiles = 10;
    bool CheckTileColor = false;
    bool CheckTileType = true;
    int CurrentTiles = 0;

    void HandleOnTileDestroyed(Match3BoardElement* element) override;
    bool Check() override;
    // With 4 of 10 tiles this is 0.4. A MinTiles of 0 gives 0, since Share does not divide by it.
    float CalculateObjectiveProgress() override { return Share(float(CurrentTiles), float(MinTiles)); }
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return MinTiles - CurrentTiles; }
    int GetTileColorGroup() override { return TileGroup; }
    bool ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                        AbstractWinCondition*& winCondition) override;
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override { return {GetConditionTile()}; }
    void SetObjective(int objective) override;
    Engine::Sprite* GetDisplayerThumbnail() override;
    Match3BoardElement* GetRandomElementTarget() override;

protected:
    bool IsCorrectTile(const DefaultTile* tile) const;
    // Compares type and colour only, while IsCorrectTile also wants the tile to be initialised.
    bool IsOfKind(const DefaultTile* tile) const;

    // Filled by the first GetConditionTile and given out again after that, so repeated questions
    // don't make more tiles.
    Engine::Ref<DefaultTile> cachedTile;

private:
    BOOST_DESCRIBE_CLASS(DestroyTileWinCondition, (AbstractWinCondition),
                         (TileType, TileColor, TileGroup, MinTiles, CheckTileColor, CheckTileType, CurrentTiles), (),
                         ())
};

// The same goal under the name by which some levels ask for it.
class RemoveTileWinCondition : public DestroyTileWinCondition {
    BOOST_DESCRIBE_CLASS(RemoveTileWinCondition, (DestroyTileWinCondition), (), (), ())
};

// Hit tiles of a kind. A hit that also destroys counts twice.
class HitWinCondition : public DestroyTileWinCondition {
public:
    // The inherited HandleOnTileDestroyed stays active beside this one, so a tile that is hit and
    // then destroyed takes CurrentTiles from 3 to 5.
    void HandleOnTileHitted(Match3BoardPiece* piece, DefaultTile* tile) override;
    Match3BoardElement* GetRandomElementTarget() override;

private:
    BOOST_DESCRIBE_CLASS(HitWinCondition, (DestroyTileWinCondition), (), (), ())
};

// Destroy so many tiles like this one.
class DestroyTilePrefabWinCondition : public AbstractWinCondition {
public:
    // Gives the class to look for, and the type and colour where those checks are on.
    Engine::Ref<DefaultTile> tilePrefab;
    int MinTiles = 10;
    bool CheckTileColor = false;
    bool CheckTileType = true;
    int CurrentTiles = 0;

    void HandleOnTileDestroyed(Match3BoardElement* element) override;
    bool Check() override;
    float CalculateObjectiveProgress() override { return Share(float(CurrentTiles), float(MinTiles)); }
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return MinTiles - CurrentTiles; }
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override { return {GetConditionTile()}; }

protected:
    bool IsCorrectTile(const DefaultTile* tile) const;
    // The one place where this family counts, so that a subclass only chooses which event leads
    // here.
    void Count(const DefaultTile* tile);

private:
    BOOST_DESCRIBE_CLASS(DestroyTilePrefabWinCondition, (AbstractWinCondition),
                         (tilePrefab, MinTiles, CheckTileColor, CheckTileType, CurrentTiles), (), ())
};

// Take them off the board, destroyed or not.
class RemoveTilePrefabWinCondition : public DestroyTilePrefabWinCondition {
public:
    // Left empty on purpose: a tile that is detached and then destroyed would otherwise be counted
    // twice.
    void HandleOnTileDestroyed(Match3BoardElement* /*element*/) override {}
    void HandleOnTileDetached(Match3BoardPiece* /*piece*/, DefaultTile* tile) override { Count(tile); }

private:
    BOOST_DESCRIBE_CLASS(RemoveTilePrefabWinCondition, (DestroyTilePrefabWinCondition), (), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
