#pragma once

#include "matching/rules/MatchRulePoints.h"

namespace Gemvale::Core::Finder {

// A match that leaves a special tile in its first tile's colour where that tile stood.
class MatchRuleIsland : public MatchRulePoints {
public:
    Types::TileType specialTileTypeToSpawn = Types::TileType::NORMAL;

    bool CheckRuleEnabled() override { return AreCombosEnabled(); }
    void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) override;
    void InitWith(MatchRuleBase* other) override;

    BOOST_DESCRIBE_CLASS(MatchRuleIsland, (MatchRulePoints), (specialTileTypeToSpawn), (), ())
};

// The same with a tile that clears a row or a column, as chance will have it.
class MatchRuleIslandLineCombo : public MatchRulePoints {
public:
    Types::TileType specialTileForRow = Types::TileType::NORMAL;
    Types::TileType specialTileForColumn = Types::TileType::NORMAL;

    bool CheckRuleEnabled() override { return AreCombosEnabled(); }
    void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList) override;
    void InitWith(MatchRuleBase* other) override;

    BOOST_DESCRIBE_CLASS(MatchRuleIslandLineCombo, (MatchRulePoints), (specialTileForRow, specialTileForColumn), (), ())
};

}  // namespace Gemvale::Core::Finder
