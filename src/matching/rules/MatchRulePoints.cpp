#include "matching/rules/MatchRulePoints.h"

#include <algorithm>

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRulePoints)

namespace {

bool IsInRowOf(const DefaultTile* first, const DefaultTile* tile) {
    return tile->BoardPiece()->BoardPosition().row == first->BoardPiece()->BoardPosition().row;
}
bool IsInColumnOf(const DefaultTile* first, const DefaultTile* tile) {
    return tile->BoardPiece()->BoardPosition().col == first->BoardPiece()->BoardPosition().col;
}

}  // namespace

bool MatchRulePoints::RuleCompleted(TileList& tilesList) {
    if (int(tilesList.size()) < MinTiles || tilesList.empty() || !CheckRuleEnabled() || !AreNormalTiles(tilesList)) {
        return false;
    }
    const DefaultTile* first = tilesList.front();
    for (const auto isInLine : {IsInColumnOf, IsInRowOf}) {
        const auto inLine = [&](const DefaultTile* tile) { return isInLine(first, tile); };
        if (std::count_if(tilesList.begin(), tilesList.end(), inLine) < MinTiles) continue;
        std::erase_if(tilesList, std::not_fn(inLine));
        return true;
    }
    return false;
}

bool MatchRulePoints::IsInSameRow(const TileList& tileList) {
    return std::all_of(tileList.begin(), tileList.end(),
                       [&](const DefaultTile* tile) { return IsInRowOf(tileList.front(), tile); });
}

bool MatchRulePoints::IsInSameColumn(const TileList& tileList) {
    return std::all_of(tileList.begin(), tileList.end(),
                       [&](const DefaultTile* tile) { return IsInColumnOf(tileList.front(), tile); });
}

void MatchRulePoints::InitWith(MatchRuleBase* other) {
    MatchRuleBase::InitWith(other);
    if (const auto* points = dynamic_cast<MatchRulePoints*>(other)) pointsPerTile = points->pointsPerTile;
}

}  // namespace Gemvale::Core::Finder
