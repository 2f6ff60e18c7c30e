#pragma once

#include "matching/rules/MatchRuleBase.h"

namespace Gemvale::Core::Finder {

// The plain match: enough tiles in one straight line.
class MatchRulePoints : public MatchRuleBase {
public:
    float pointsPerTile = 100;

    bool RuleCompleted(TileList& tilesList) override;
    void InitWith(MatchRuleBase* other) override;

    static bool IsInSameRow(const TileList& tileList);
    static bool IsInSameColumn(const TileList& tileList);

private:
    BOOST_DESCRIBE_CLASS(MatchRulePoints, (MatchRuleBase), (pointsPerTile), (), ())
};

}  // namespace Gemvale::Core::Finder
