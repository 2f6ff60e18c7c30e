/*
 * Declares a goal made of other goals, holding them in one list that serves checking, pausing and
 * the questions about tiles. It keeps no count of its own: progress and what is left are worked
 * out from the parts at each call.
 */
#pragma once

#include "board/conditions/AbstractWinCondition.h"

namespace Gemvale::Core::Data::Condition {

// Several goals that must all be reached.
class CombinedWinCondition : public AbstractWinCondition {
public:
    static inline Engine::Event<CombinedWinCondition*> OnCombinedConditionUpdated;

    void OnEnable() override;
    void OnDisable() override;

    // Gives the list itself, so changes take effect at once. Parts added after InitComponent are
    // neither marked as combined nor initialised by it.
    std::vector<Engine::Ref<AbstractWinCondition>>& Conditions() { return conditions; }
    void SetConditions(std::vector<Engine::Ref<AbstractWinCondition>> value) { conditions = std::move(value); }

    void InitComponent() override;
    void InitWith(AbstractWinCondition* other) override;
    float CalculateObjectiveProgress() override;
    bool Check() override;
    void Pause(bool pause) override;
    std::string GetCurrentStatusString() override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    // Counts parts, not tiles: a part with 7 tiles to go adds 1.
    int GetObjectivesLeft() override;
    bool ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                        AbstractWinCondition*& winCondition) override;
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override;
    std::vector<TileColorType> GetWinConditionColors() override;
    void SetObjective(int objective) override;
    Match3BoardElement* GetRandomElementTarget() override;

    bool ConditionIsTrue(AbstractWinCondition* obj) const;
    // Runs the part's Check, which may mark that part as completed.
    virtual bool IsConditionCompleted(AbstractWinCondition* condition) const;
    // Only its own parts matter: two combined goals would ask each other for ever.
    virtual void HandleOnConditionUpdatedStatic(AbstractWinCondition* obj);

protected:
    // The order matters to ContainsTileOf, which stops at the first part that fits.
    std::vector<Engine::Ref<AbstractWinCondition>> conditions;

private:
    BOOST_DESCRIBE_CLASS(CombinedWinCondition, (AbstractWinCondition), (), (conditions), ())
};

}  // namespace Gemvale::Core::Data::Condition
