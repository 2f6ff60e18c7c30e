/*
 * Narrows the base test of length to tiles of one colour, and takes that colour along when set up
 * from another rule.
 */
#include "matching/rules/MatchRuleByColor.h"

#include <algorithm>

#include "elements/DefaultTile.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleByColor)

bool MatchRuleByColor::RuleCompleted(TileList& tilesList) {
    return MatchRuleBase::RuleCompleted(tilesList) &&
           std::all_of(tilesList.begin(), tilesList.end(),
                       [this](const DefaultTile* tile) { return tile->TileColor() == tileColor; });
}

void MatchRuleByColor::InitWith(MatchRuleBase* other) {
    MatchRuleBase::InitWith(other);
    // A null or a rule of another class leaves the colour as it was.
    if (const auto* byColor = dynamic_cast<MatchRuleByColor*>(other)) tileColor = byColor->tileColor;
}

}  // namespace Gemvale::Core::Finder
