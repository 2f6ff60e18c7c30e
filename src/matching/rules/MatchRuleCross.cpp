/*
 * Recognises matches that run both ways, a cross by its centre and an L by its corner. Both read
 * how far the match reaches on each side from matchCount, which must be filled before
 * RuleCompleted is called. Around the tile found, AbsorbMatch takes another rule's match out of
 * the finder's list and adds its tiles to this one, so one special tile stands for both. The base
 * class then asks for the cell and the tile to spawn.
 */
#include "matching/rules/MatchRuleCross.h"

#include <algorithm>

#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/finder/AbstractMatchesFinder.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleCrossing)
REGISTER_CLASS(MatchRuleCross)
REGISTER_CLASS(MatchRuleL)

namespace {

// How many tiles of the match lie on each side of a tile.
struct Arms {
    explicit Arms(const DefaultTile* tile)
        : left(tile->matchCount[int(TileMoveDirection::Left)]),
          top(tile->matchCount[int(TileMoveDirection::Top)]),
          right(tile->matchCount[int(TileMoveDirection::Right)]),
          bottom(tile->matchCount[int(TileMoveDirection::Bottom)]) {}
    int left, top, right, bottom;
};

bool IsInLine(const DefaultTile* tile) {
    const Arms arms(tile);
    // In a row of three the middle tile has 1 + 1 and an end tile 0 + 2, so each of them passes.
    return arms.left + arms.right >= 2 || arms.top + arms.bottom >= 2;
}

bool IsCentre(const DefaultTile* tile) {
    const Arms arms(tile);
    const bool isInsideColumn = arms.top > 0 && arms.bottom > 0;
    const bool isInsideRow = arms.left > 0 && arms.right > 0;
    // With top 1, bottom 1 and right 2 the tile is the centre of a T. With 1 on all four sides it
    // is the centre of a plus; with top, bottom and right at 1 it is none.
    return (isInsideColumn && (arms.left > 1 || arms.right > 1)) ||
           (isInsideRow && (arms.top > 1 || arms.bottom > 1 || isInsideColumn));
}

bool IsCorner(const DefaultTile* tile) {
    const Arms arms(tile);
    // Left 2 and top 2 make the corner of an L of five tiles. The other sides are not looked at,
    // so the centre of a large cross passes as well.
    return std::max(arms.left, arms.right) >= 2 && std::max(arms.top, arms.bottom) >= 2;
}

}  // namespace

MatchRuleCrossing::MatchRuleCrossing() {
    WaitForCombineAnimWithTargetTiles = true;
    ShouldSpawnNewTile = true;
}

void MatchRuleCrossing::AbsorbMatch(const Engine::Ref<DefaultTile>& crossing, TileList& tilesList) {
    AbstractMatchesFinder* finder = Match3BoardGameLogic::Instance()->MatchesFinder;
    if (!finder) return;
    MatchList& found = finder->matchAdvancedData;
    // Matches without a rule, or of this very rule, stay in the list; only the first other one
    // that contains the tile is taken.
    const auto other = std::find_if(found.begin(), found.end(), [&](const auto& match) {
        return match->rule && match->rule != this && Contains(match->tiles, crossing);
    });
    if (other == found.end()) return;
    // Keeps the match alive: erasing its entry may drop the last other owner, and its tiles are
    // still needed below.
    const std::shared_ptr<MatchData> match = *other;
    Debug::Log("[", Class().shortName, "] Found Another Rule. Adding tiles... ",
               Engine::As<MatchRuleL>(this) ? "(from rule: " : "(rule: ", match->rule, ")");
    found.erase(other);
    AddOnce(tilesList, match->tiles);
}

Match3BoardPiece* MatchRuleCrossing::GetBoardPieceDefaultForAction(const TileList& tileList) {
    const DefaultTile* last = GetLastTile(tileList);
    // Without a last moved tile, one near the middle is taken: of five tiles, the one at index 3.
    const DefaultTile* tile = last ? last : tileList[(tileList.size() + 1) / 2].Readable();
    Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    return piece && piece->AllowSpawnTile() ? piece : MatchRuleComboBase::GetBoardPieceDefaultForAction(tileList);
}

bool MatchRuleCross::RuleCompleted(TileList& tilesList) {
    if (int(tilesList.size()) < MinTiles || !AreNormalTiles(tilesList)) return false;
    // This happens before a centre is known, so even a false answer can leave the list shortened
    // for the rules that follow.
    std::erase_if(tilesList, [](const DefaultTile* tile) { return !tile || !IsInLine(tile); });
    const auto centre = std::find_if(tilesList.begin(), tilesList.end(), IsCentre);
    if (centre == tilesList.end()) return false;
    AbsorbMatch(Engine::Ref(*centre), tilesList);
    return true;
}

DefaultTile* MatchRuleCross::GetTileForCombo(const TileList& /*tileList*/) {
    return MakeTile(specialTileForCross);
}

bool MatchRuleL::RuleCompleted(TileList& tilesList) {
    // Unlike the cross, this rule removes no tile: a false answer leaves the list untouched, and a
    // true one can only add to it.
    if (int(tilesList.size()) < MinTiles || !AreNormalTiles(tilesList)) return false;
    const auto corner = std::find_if(tilesList.begin(), tilesList.end(),
                                     [](const DefaultTile* tile) { return tile && IsCorner(tile); });
    if (corner == tilesList.end()) return false;
    AbsorbMatch(Engine::Ref(*corner), tilesList);
    return true;
}

DefaultTile* MatchRuleL::GetTileForCombo(const TileList& /*tileList*/) {
    return MakeTile(specialTileForL);
}

}  // namespace Gemvale::Core::Finder
