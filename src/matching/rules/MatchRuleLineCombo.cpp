#include "matching/rules/MatchRuleLineCombo.h"

#include <algorithm>
#include <array>

#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/finder/MatchData.h"
#include "matching/finder/Pool.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleLineCombo)
REGISTER_CLASS(MatchRuleSquare)

namespace {

// The tiles may have been destroyed while they were gathered.
BoardCoord PlaceOf(const Engine::Ref<DefaultTile>& tile) {
    const DefaultTile* known = tile.Readable();
    if (!known) return BoardCoord::None();
    const Match3BoardPiece* piece = known->BoardPiece() ? known->BoardPiece() : known->DetachedBoardPiece();
    return piece ? piece->BoardPosition() : BoardCoord::None();
}

// The row, or the column, that holds most of the tiles; the first one of several.
TileList LargestLine(const TileList& tiles, int BoardCoord::*line) {
    TileList largest;
    for (const auto& first : tiles) {
        if (PlaceOf(first) == BoardCoord::None()) continue;
        TileList group;
        for (const auto& tile : tiles) {
            if (PlaceOf(tile).*line == PlaceOf(first).*line && !Contains(group, tile)) group.push_back(tile);
        }
        if (group.size() > largest.size()) largest = std::move(group);
    }
    return largest;
}

Match3BoardPiece* PieceForNewTile(const DefaultTile* tile) {
    Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    return piece && piece->AllowSpawnTile() ? piece : nullptr;
}

bool IsInSquare(const Match3BoardPiece* piece, const TileList& tiles) {
    using enum LinkType;
    static constexpr std::array<std::array<LinkType, 3>, 4> squares{
        {{Left, TopLeft, Top}, {Left, BottomLeft, Bottom}, {Right, TopRight, Top}, {Right, BottomRight, Bottom}}};
    return std::any_of(squares.begin(), squares.end(), [&](const auto& others) {
        return std::all_of(others.begin(), others.end(), [&](LinkType side) {
            const Match3BoardPiece* other = piece->GetNeighbour(side);
            return other && other->Tile() && Contains(tiles, other->Tile());
        });
    });
}

}  // namespace

std::pair<TileList, TileList> MatchRuleLineCombo::GetHorizontalAndVerticalTiles(const TileList& tiles) {
    return {LargestLine(tiles, &BoardCoord::row), LargestLine(tiles, &BoardCoord::col)};
}

void MatchRuleLineCombo::CreatePool() {
    listPool = std::make_shared<Pool<std::shared_ptr<TileList>>>([] { return std::make_shared<TileList>(); },
                                                                 [](const auto& list) { list->clear(); }, 10);
}

bool MatchRuleLineCombo::RuleCompleted(TileList& tilesList) {
    if (int(tilesList.size()) < MinTiles || !CheckRuleEnabled() || !AreNormalTiles(tilesList)) return false;
    auto [row, column] = GetHorizontalAndVerticalTiles(tilesList);
    TileList& line = int(row.size()) >= MinTiles ? row : column;
    if (int(line.size()) < MinTiles) return false;
    if (tilesList.size() - line.size() <= 1) tilesList = std::move(line);
    return true;
}

DefaultTile* MatchRuleLineCombo::GetTileForCombo(const TileList& tileList) {
    const auto [row, column] = GetHorizontalAndVerticalTiles(tileList);
    if (int(row.size()) >= MinTiles) return MakeTile(specialTileForRow);
    if (int(column.size()) >= MinTiles) return MakeTile(specialTileForColumn);
    return nullptr;
}

Match3BoardPiece* MatchRuleLineCombo::GetBoardPieceDefaultForAction(const TileList& tileList) {
    if (Match3BoardPiece* piece = PieceForNewTile(GetLastTile(tileList))) return piece;
    // From the middle outwards.
    const int count = int(tileList.size());
    for (int before = (count + 1) / 2, after = before; before >= 0; before--, after++) {
        if (Match3BoardPiece* piece = PieceForNewTile(tileList[before])) return piece;
        if (after >= count) continue;
        if (Match3BoardPiece* piece = PieceForNewTile(tileList[after])) return piece;
    }
    return nullptr;
}

bool MatchRuleSquare::RuleCompleted(TileList& tilesList) {
    return int(tilesList.size()) >= MinTiles && CheckRuleEnabled() && AreNormalTiles(tilesList) &&
           std::any_of(tilesList.begin(), tilesList.end(),
                       [&](const DefaultTile* tile) { return IsInSquare(tile->BoardPiece(), tilesList); });
}

DefaultTile* MatchRuleSquare::GetTileForCombo(const TileList& /*tileList*/) {
    return MakeTile(specialTileForSquare);
}

Match3BoardPiece* MatchRuleSquare::GetBoardPieceDefaultForAction(const TileList& tileList) {
    if (Match3BoardPiece* piece = PieceForNewTile(GetLastTile(tileList))) return piece;
    const DefaultTile* rightmost = tileList.front();
    int column = 0;
    for (DefaultTile* tile : tileList) {
        if (!IsOnPlainPiece(tile) || PlaceOf(tile).col < column) continue;
        rightmost = tile;
        column = PlaceOf(tile).col;
    }
    Match3BoardPiece* piece = PieceForNewTile(rightmost);
    return piece ? piece : MatchRuleComboBase::GetBoardPieceDefaultForAction(tileList);
}

}  // namespace Gemvale::Core::Finder
