#include "matching/rules/MatchRuleIsland.h"

#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleIsland)
REGISTER_CLASS(MatchRuleIslandLineCombo)

namespace {

Match3BoardPiece* FirstPiece(const TileList& tileList) {
    return tileList.empty() ? nullptr : tileList.front()->BoardPiece();
}

}  // namespace

void MatchRuleIsland::RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) {
    Debug::Log("[MatchRuleIsland5] MatchActions!! ");
    const Engine::Ref<Match3BoardPiece> piece = FirstPiece(tileList);
    MatchRulePoints::RaiseMatchActions(tileList, avoidSpecials, destroyTileList);
    if (!piece) return;
    DefaultTile* tile = MakeTile(specialTileTypeToSpawn);
    if (!tile) return;
    const DefaultTile* before = piece->Tile();
    PutNewTileOn(piece, tile, false, before ? std::optional(before->TileColor()) : std::nullopt);
}

void MatchRuleIsland::InitWith(MatchRuleBase* other) {
    MatchRulePoints::InitWith(other);
    if (const auto* island = dynamic_cast<MatchRuleIsland*>(other))
        specialTileTypeToSpawn = island->specialTileTypeToSpawn;
}

void MatchRuleIslandLineCombo::RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) {
    Debug::Log("[MatchRuleIslandLineCombo] MatchActions!! ");
    const Engine::Ref<Match3BoardPiece> piece = FirstPiece(tileList);
    MatchRulePoints::RaiseMatchActions(tileList, avoidSpecials, destroyTileList);
    if (!piece) return;
    const TileType type = Engine::Random::Float(0, 1) < 0.5f ? specialTileForColumn : specialTileForRow;
    if (DefaultTile* tile = MakeTile(type)) PutNewTileOn(piece, tile, false);
}

void MatchRuleIslandLineCombo::InitWith(MatchRuleBase* other) {
    MatchRulePoints::InitWith(other);
    const auto* island = dynamic_cast<MatchRuleIslandLineCombo*>(other);
    if (!island) return;
    specialTileForRow = island->specialTileForRow;
    specialTileForColumn = island->specialTileForColumn;
}

}  // namespace Gemvale::Core::Finder
