#pragma once

#include "core/Framework.h"

namespace Gemvale::Core::Finder {

// A match that was found: its tiles, and the rule that accepted them and will destroy them. It is handed on as a shared
// pointer, since a tile remembers the match that destroys it.
class MatchData {
public:
    MatchData() = default;
    MatchData(TileList tiles, MatchRuleBase* rule);

    TileList tiles;
    Engine::Ref<MatchRuleBase> rule;

    // The same rule and the same tiles, in any order.
    bool Equals(const MatchData& other) const;
    static bool TilesAreSame(const TileList& a, const TileList& b);
};

// A move that the player could make, and what it would match.
class PossibleMatchData {
public:
    Engine::Ref<DefaultTile> tile;
    TileMoveDirection tileMovement = TileMoveDirection::Count;
    std::vector<std::shared_ptr<MatchData>> matchesData;

    std::shared_ptr<MatchData> GetBestMatch() const;
    bool IsSpecial() const;
};

using MatchList = std::vector<std::shared_ptr<MatchData>>;
using PossibleMatchList = std::vector<std::shared_ptr<PossibleMatchData>>;

bool Contains(const TileList& tiles, const Engine::Ref<DefaultTile>& tile);
// In order, leaving out what is there already.
void AddOnce(TileList& tiles, const TileList& more);
void AddOnce(MatchList& matches, const MatchList& more);

}  // namespace Gemvale::Core::Finder
