/*
 * Compares matches and merges lists of tiles and matches without repeats, which is how finders
 * combine what several searches found.
 */
#include "matching/finder/MatchData.h"

#include <algorithm>

#include "elements/DefaultTile.h"
#include "matching/rules/MatchRuleBase.h"

namespace Gemvale::Core::Finder {

MatchData::MatchData(TileList tiles, MatchRuleBase* rule) : tiles(std::move(tiles)), rule(rule) {}

bool MatchData::Equals(const MatchData& other) const {
    return rule == other.rule && TilesAreSame(tiles, other.tiles);
}

bool MatchData::TilesAreSame(const TileList& a, const TileList& b) {
    // Equal size and containment one way are enough as long as neither list names a tile twice.
    return a.size() == b.size() && std::all_of(a.begin(), a.end(), [&](const auto& tile) { return Contains(b, tile); });
}

std::shared_ptr<MatchData> PossibleMatchData::GetBestMatch() const {
    std::shared_ptr<MatchData> best;
    for (const auto& match : matchesData) {
        // On a tie the later match wins: sizes 3, 4, 4 give the last one. Without matches the
        // result is null.
        if (!best || match->tiles.size() >= best->tiles.size()) best = match;
    }
    return best;
}

bool PossibleMatchData::IsSpecial() const {
    return tile->TileType() != Types::TileType::NORMAL;
}

bool Contains(const TileList& tiles, const Engine::Ref<DefaultTile>& tile) {
    return std::find(tiles.begin(), tiles.end(), tile) != tiles.end();
}

void AddOnce(TileList& tiles, const TileList& more) {
    for (const auto& tile : more) {
        // Checked against the growing list, so repeats within the added tiles are dropped too.
        if (!Contains(tiles, tile)) tiles.push_back(tile);
    }
}

void AddOnce(MatchList& matches, const MatchList& more) {
    for (const auto& match : more) {
        const bool known =
            std::any_of(matches.begin(), matches.end(), [&](const auto& other) { return other->Equals(*match); });
        if (!known) matches.push_back(match);
    }
}

}  // namespace Gemvale::Core::Finder
