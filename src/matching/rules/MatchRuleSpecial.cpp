#include "matching/rules/MatchRuleSpecial.h"

#include <algorithm>

#include "elements/tiles/ComboTileBase.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleSpecial)
REGISTER_CLASS(SpecialTilesMatchRule)

bool MatchRuleSpecial::RuleCompleted(TileList& tilesList) {
    if (!CheckRuleEnabled() || AreNormalTiles(tilesList)) return false;
    const auto specials = std::count_if(tilesList.begin(), tilesList.end(), [](DefaultTile* tile) {
        return tile && Engine::As<ComboTileBase>(tile) && !tile->movedByInput;
    });
    tilesList.resize(1);
    return specials >= MinTiles;
}

bool SpecialTilesMatchRule::RuleCompleted(TileList& tilesList) {
    return std::any_of(tilesList.begin(), tilesList.end(),
                       [this](DefaultTile* tile) { return HasValidTileType(tile); });
}

void SpecialTilesMatchRule::RaiseMatchActions(const TileList& tileList, bool /*avoidSpecials*/, bool destroyTileList) {
    OnSpecialMatchRuleRaised(this);
    if (!destroyTileList) return;
    for (const auto& tile : TileList(tileList)) {
        if (tile && !tile->IsDestroying()) tile->Destroy(this);
    }
}

bool SpecialTilesMatchRule::HasValidTileType(DefaultTile* tile) {
    switch (tile->TileType()) {
        case TileType::SPECIAL_BOMB:
        case TileType::SPECIAL_ROW:
        case TileType::SPECIAL_COLUMN:
        case TileType::SPECIAL_BOMB_COLOR:
            return true;
        default:
            return false;
    }
}

}  // namespace Gemvale::Core::Finder
