#pragma once

#include "elements/ElementHold.h"
#include "matching/rules/MatchRuleComboBase.h"

namespace Gemvale::Core::Finder {

// What two kinds of special tiles make together.
class ComboTilesResult {
public:
    std::vector<Types::TileType> tilesTypeToCombine;  // two, in either order
    Types::TileType tileTypeResult = Types::TileType::NORMAL;
    Engine::Ref<Engine::SceneObject> effectResultPrefab;
    int affectedRatio = 1;
    float delayToUnlockSources = 1;
    Types::TileType master = Types::TileType::NORMAL;  // whose view shows the destruction

    BOOST_DESCRIBE_CLASS(ComboTilesResult, (),
                         (tilesTypeToCombine, tileTypeResult, effectResultPrefab, affectedRatio, delayToUnlockSources,
                          master),
                         (), ())
};

// Two special tiles that the player swaps go off together.
class ComboMatchRuleTilesCombined : public MatchRuleComboBase {
public:
    std::vector<ComboTilesResult> listComboTilesCombination;

    ComboMatchRuleTilesCombined();

    bool RuleCompleted(TileList& tilesList) override;
    void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;
    virtual void DestroyComboTiles(const TileList& tileList);
    virtual Effect::AbstractDestroyElementEffect* GetEffectForCombo(const TileList& tileList);

    // The row of the table for these kinds, or none.
    const ComboTilesResult* GetResultForCombination(Types::TileType type1, Types::TileType type2) const;
    bool CanBeMatched(DefaultTile* tile1, DefaultTile* tile2) const;

protected:
    bool BothTilesAreCombinable(const TileList& tileList) const;
    Engine::Routine UnlockAfter(float delay, std::shared_ptr<std::vector<ElementHold>> piecesInMatch);

private:
    const ComboTilesResult* ResultOf(const TileList& tileList) const;

    BOOST_DESCRIBE_CLASS(ComboMatchRuleTilesCombined, (MatchRuleComboBase), (listComboTilesCombination), (), ())
};

}  // namespace Gemvale::Core::Finder
