#pragma once

#include "matching/rules/MatchRuleBase.h"

namespace Gemvale::Core::Finder {

// Special tiles that came to lie together without the player's doing.
class MatchRuleSpecial : public MatchRuleBase {
public:
    bool IsMatchWith(DefaultTile* /*TileA*/, DefaultTile* /*TileB*/) override { return false; }
    // Leaves only the first tile of a list that holds a special one, whatever it answers.
    bool RuleCompleted(TileList& tilesList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleSpecial, (MatchRuleBase), (), (), ())
};

// Bombs and lines that were found in a match all go off. Cannot be switched off.
class SpecialTilesMatchRule : public MatchRuleBase {
public:
    static inline Engine::Event<SpecialTilesMatchRule*> OnSpecialMatchRuleRaised;

    bool CheckRuleEnabled() override { return true; }
    bool RuleCompleted(TileList& tilesList) override;
    void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) override;
    virtual bool HasValidTileType(DefaultTile* tile);

    BOOST_DESCRIBE_CLASS(SpecialTilesMatchRule, (MatchRuleBase), (), (), ())
};

}  // namespace Gemvale::Core::Finder
