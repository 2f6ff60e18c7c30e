/*
 * Adds one colour to the base rule, None unless set, which every tile of a completed match must
 * have.
 */
#pragma once

#include "matching/rules/MatchRuleBase.h"

namespace Gemvale::Core::Finder {

// A match of one colour only.
class MatchRuleByColor : public MatchRuleBase {
public:
    TileColorType tileColor = TileColorType::None;

    bool RuleCompleted(TileList& tilesList) override;
    void InitWith(MatchRuleBase* other) override;

    BOOST_DESCRIBE_CLASS(MatchRuleByColor, (MatchRuleBase), (tileColor), (), ())
};

}  // namespace Gemvale::Core::Finder
