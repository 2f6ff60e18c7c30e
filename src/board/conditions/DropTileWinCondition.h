#pragma once

#include "board/conditions/DestroyTileWinCondition.h"

namespace Gemvale::Core::Data::Condition {

class DropTileWinConditionUpdateInfo : public DestroyTileWinConditionUpdateInfo {};

// Bring so many items down and out of the board. One that is destroyed on the way doesn't count.
class DropTileWinCondition : public AbstractWinCondition {
public:
    float MinDrops = 3;
    float CurrentDrops = 0;

    void HandleOnTileDestroyed(Match3BoardElement* element) override;
    void InitComponent() override;
    bool Check() override;
    float CalculateObjectiveProgress() override { return Share(CurrentDrops, MinDrops); }
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return int(MinDrops) - int(CurrentDrops); }
    bool ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                        AbstractWinCondition*& winCondition) override;
    Match3BoardElement* GetConditionTile() override;
    void SetObjective(int objective) override;
    // A tile that stands in an item's way, else any ordinary one.
    Match3BoardElement* GetRandomElementTarget() override;
    DefaultTile* GetRandomElementTargetNormal() const;
    DefaultTile* GetRandomTileBelow(const Match3BoardPiece* piece) const;
    static bool IsCorrectTile(const DefaultTile* tile);

protected:
    Engine::Ref<DefaultTile> cachedTile;

private:
    BOOST_DESCRIBE_CLASS(DropTileWinCondition, (AbstractWinCondition), (MinDrops, CurrentDrops), (), ())
};

// Save so many who find their way out.
class RescueWinCondition : public AbstractWinCondition {
public:
    float MinRescues = 3;
    float CurrentRescues = 0;

    void HandleOnTileDestroyed(Match3BoardElement* element) override;
    bool Check() override;
    float CalculateObjectiveProgress() override { return Share(CurrentRescues, MinRescues); }
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    int GetObjectivesLeft() override;

private:
    BOOST_DESCRIBE_CLASS(RescueWinCondition, (AbstractWinCondition), (MinRescues, CurrentRescues), (), ())
};

}  // namespace Gemvale::Core::Data::Condition
