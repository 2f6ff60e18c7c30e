/*
 * Finds lines, crossing lines and squares around a tile and joins those that belong together into
 * one match. FindMatchesFromTile is the core: it follows the row and column from the tile, tries
 * the four squares at its corners, and leaves at most one joined match in matchesDataFromTile.
 * FindMatches runs it for all tiles and merges matches that share tiles; FindPossibleMatches runs
 * it on trial swaps as well. The batch members are working space that the next tile overwrites, so
 * results are copied out before the search goes on. InitRules has to run first, as the searches
 * read normalRules and specialRules.
 */
#include "matching/finder/MatchesFinderByTiles.h"

#include <algorithm>
#include <array>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/Match3BoardPiece.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/register/Register.h"
#include "matching/rules/ComboMatchRuleTilesCombined.h"
#include "matching/rules/MatchRuleSpecial.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchesFinderByTiles)

namespace {

int& SideCount(DefaultTile* tile, TileMoveDirection direction) {
    return tile->matchCount[int(direction)];
}

// Each tile learns how many of its line lie before and behind it.
void CountLine(TileList& line, int BoardCoord::*place, TileMoveDirection before, TileMoveDirection behind) {
    std::sort(line.begin(), line.end(), [place](const auto& a, const auto& b) {
        return a->BoardPiece()->BoardPosition().*place < b->BoardPiece()->BoardPosition().*place;
    });
    // The tiles are sorted by place, so the index is the number of tiles before. In a line of
    // three they get 0, 1, 2 before and 2, 1, 0 behind.
    for (int i = 0; i < int(line.size()); i++) {
        SideCount(line[i], before) = i;
        SideCount(line[i], behind) = int(line.size()) - 1 - i;
    }
}

// Each tile of a square learns that it has neighbours in it.
void CollectQuadNewFoundMatches(const TileList& square) {
    using enum TileMoveDirection;
    static constexpr std::array<std::array<TileMoveDirection, 2>, 4> sides{
        {{Right, Bottom}, {Left, Bottom}, {Right, Top}, {Left, Top}}};
    for (std::size_t i = 0; i < std::min(square.size(), sides.size()); i++) {
        // The larger value is kept, so a count of 2 from a line isn't lowered to 1.
        for (const TileMoveDirection side : sides[i])
            SideCount(square[i], side) = std::max(SideCount(square[i], side), 1);
    }
}

// A trial swap. Nobody who waits for a cell to change hears of it.
void SimulateSwitchTiles(Match3BoardPiece* a, Match3BoardPiece* b) {
    // One cell may have no tile; the null changes places as well. A second call with the same
    // cells undoes the first.
    DefaultTile* tile = a->Tile();
    a->SetTile(b->Tile());
    b->SetTile(tile);
}

// Where the partner stands that a special tile would go off with.
TileMoveDirection CalculateDirection(DefaultTile* tile, const MatchList& matches) {
    const Match3BoardPiece* piece = tile->BoardPiece();
    const std::array<std::pair<Match3BoardPiece*, TileMoveDirection>, 4> neighbours{
        {{piece->Top(), TileMoveDirection::Top},
         {piece->Right(), TileMoveDirection::Right},
         {piece->Left(), TileMoveDirection::Left},
         {piece->Bottom(), TileMoveDirection::Bottom}}};
    for (const auto& match : matches) {
        // Only pairs have a partner. In a longer match no single neighbour is meant, and the
        // result is Count if nothing else fits.
        if (match->tiles.size() != 2 || !Contains(match->tiles, tile)) continue;
        const auto& partner = match->tiles[match->tiles[0] == tile ? 1 : 0];
        for (const auto& [neighbour, direction] : neighbours) {
            if (neighbour && neighbour->Tile() && partner == neighbour->Tile()) return direction;
        }
    }
    return TileMoveDirection::Count;
}

}  // namespace

void MatchesFinderByTiles::InitRules() {
    // The split is made once, and each group keeps the order of rules, which is their priority. A
    // rule added later would be missing from both groups.
    if (initialized) return;
    initialized = true;
    for (const auto& rule : rules) {
        if (!rule) continue;
        const bool isSpecial = Engine::As<ComboMatchRuleTilesCombined>(rule) || Engine::As<SpecialTilesMatchRule>(rule);
        (isSpecial ? specialRules : normalRules).push_back(rule);
    }
}

// The flag stays until the next call. StartSearch turns these rules off for ordinary matches;
// FindSpecialMatches and FindPossibleMatches turn them on.
void MatchesFinderByTiles::EnableSpecials(bool flag) {
    for (const auto& rule : rules) {
        if (rule && (Engine::As<ComboMatchRuleTilesCombined>(rule) || Engine::As<MatchRuleSpecial>(rule)))
            rule->active = flag;
    }
}

void MatchesFinderByTiles::StartSearch() {
    InitRules();
    matchAdvancedData.clear();
    EnableSpecials(false);
    if (!boardData) return;
    boardData->ApplyActionToAll([](Match3BoardPiece* piece) {
        if (piece && piece->Tile()) piece->Tile()->ResetMatchCountDirections();
    });
}

bool MatchesFinderByTiles::FindMatches() {
    StartSearch();
    if (!boardData) return false;
    boardData->ApplyActionToAll([this](Match3BoardPiece* piece) {
        // Each tile of a plain row of three finds the same match; AddOnce keeps one of them. It
        // also copies the result before the next tile overwrites it.
        if (piece && piece->Tile()) AddOnce(matchAdvancedData, FindMatchesFromTile(piece->Tile()));
    });
    if (matchAdvancedData.empty()) return false;
    FilterAllMatches();
    RaiseOnBoardMatchesFound();
    return true;
}

const MatchList& MatchesFinderByTiles::FindMatchesFromTiles(const TileList& pieces, bool /*enableSpecials*/) {
    StartSearch();
    for (const auto& tile : pieces) AddOnce(matchAdvancedData, FindMatchesFromTile(tile));
    if (!matchAdvancedData.empty()) RaiseOnBoardMatchesFound();
    return matchAdvancedData;
}

const MatchList& MatchesFinderByTiles::FindMatchesFromTile(DefaultTile* tile) {
    InitRules();
    matchesDataFromTile.clear();
    if (!tile || !tile->BoardPiece() || !boardData) return matchesDataFromTile;
    tile->ResetMatchCountDirections();
    CheckTotalMatchesFromBoardTile(tile);
    CheckForSquareMatches(tile);
    CleanAndSortMatches();
    return matchesDataFromTile;
}

void MatchesFinderByTiles::CheckTotalMatchesFromBoardTile(const Engine::Ref<DefaultTile>& tile) {
    if (!tile->activeForMatch || !tile->CanBeMatched()) return;
    // The tile itself opens all three lists. With equal tiles one to the left, one to the right
    // and two below, the row has 3 tiles, the column 3 and matchesBatch 5, as the crossing tile is
    // counted once there.
    matchesBatch.assign(1, tile);
    matchesRowBatch.assign(1, tile);
    matchesColumnBatch.assign(1, tile);
    const BoardCoord start = tile->BoardPiece()->BoardPosition();
    const auto follow = [&](BoardCoord step, TileList& line) {
        // Outside the grid there is no cell; neither needs there to be one at every place inside.
        for (BoardCoord place = start + step; const Match3BoardPiece* piece = boardData->At(place);
             place = place + step) {
            DefaultTile* target = piece->Tile();
            // Each tile is compared with the first, not with the one before it. In A A B A the
            // line from the left ends at B, and the last A is out of reach.
            if (!target || !CheckMatchFromTile(tile, target)) break;
            matchesBatch.push_back(target);
            line.push_back(target);
        }
    };
    follow({-1, 0}, matchesColumnBatch);
    follow({1, 0}, matchesColumnBatch);
    follow({0, -1}, matchesRowBatch);
    follow({0, 1}, matchesRowBatch);
    // Counted before the rules are asked, so that the counts are those of this very shape by then.
    // In the example above the crossing tile has 1 left, 1 right, 0 above and 2 below.
    UpdateMatchCount(matchesBatch);

    for (const auto& rule : normalRules) {
        // The first normal rule that accepts takes the whole batch, so one tile yields at most one
        // match from its lines.
        if (!rule->RuleCompleted(matchesBatch)) continue;
        matchesDataFromTile.push_back(std::make_shared<MatchData>(matchesBatch, rule));
        break;
    }
}

// The lines that were followed last count, whatever is given.
void MatchesFinderByTiles::UpdateMatchCount(const TileList& /*newMatches*/) {
    CountLine(matchesRowBatch, &BoardCoord::col, TileMoveDirection::Left, TileMoveDirection::Right);
    CountLine(matchesColumnBatch, &BoardCoord::row, TileMoveDirection::Top, TileMoveDirection::Bottom);
}

void MatchesFinderByTiles::CheckForSquareMatches(const Engine::Ref<DefaultTile>& tile) {
    using enum LinkType;
    static constexpr std::array<std::array<LinkType, 3>, 4> squares{
        {{Top, TopLeft, Left}, {Top, TopRight, Right}, {Bottom, BottomLeft, Left}, {Bottom, BottomRight, Right}}};
    // A tile can be the corner of four squares at once, as in the middle of a block of three by
    // three. CleanAndSortMatches joins them.
    for (const auto& others : squares) {
        if (CheckSquareFromBoardPiece(tile, others)) CollectSquareMatches();
    }
}

bool MatchesFinderByTiles::CheckSquareFromBoardPiece(const Engine::Ref<DefaultTile>& tile,
                                                     const std::array<LinkType, 3>& others) {
    matchesSquareBatch.assign(1, tile);
    for (const LinkType side : others) {
        const Match3BoardPiece* piece = tile->BoardPiece()->GetNeighbour(side);
        DefaultTile* target = piece ? piece->Tile() : nullptr;
        // When this fails, matchesSquareBatch is left half filled, so it may be read only after a
        // true result. The colours must be equal on top of what the rules accept.
        if (!target || target->TileColor() != tile->TileColor() || !CheckMatchFromTile(tile, target)) return false;
        matchesSquareBatch.push_back(target);
    }
    return true;
}

void MatchesFinderByTiles::CollectSquareMatches() {
    // All rules are tried here, in order of priority, not only the normal ones. A square that none
    // accepts is dropped.
    for (const auto& rule : rules) {
        if (!rule || !rule->RuleCompleted(matchesSquareBatch)) continue;
        CollectQuadNewFoundMatches(matchesSquareBatch);
        matchesDataFromTile.push_back(std::make_shared<MatchData>(matchesSquareBatch, rule));
        return;
    }
}

bool MatchesFinderByTiles::CheckMatchFromTile(DefaultTile* current, DefaultTile* target) const {
    return current->CanBeMatched() && target->CanBeMatched() &&
           std::any_of(normalRules.begin(), normalRules.end(),
                       [&](const auto& rule) { return rule->IsMatchWith(current, target); });
}

void MatchesFinderByTiles::CleanAndSortMatches() {
    if (matchesDataFromTile.size() < 2) return;
    matchesDataFromTile = {Join(matchesDataFromTile)};
}

std::shared_ptr<MatchData> MatchesFinderByTiles::Join(const MatchList& matches) const {
    auto joined = std::make_shared<MatchData>(TileList(), GetBestRuleOfMatches(matches));
    // A line of 3 and a square of 4 that share 2 tiles become one match of 5.
    for (const auto& match : matches) AddOnce(joined->tiles, match->tiles);
    return joined;
}

MatchRuleBase* MatchesFinderByTiles::GetBestRuleOfMatches(const MatchList& matchesData) const {
    // Goes by the order of rules, not of the matches, so the highest priority found in any of them
    // wins.
    const auto best = std::find_if(rules.begin(), rules.end(), [&](const auto& rule) {
        return std::any_of(matchesData.begin(), matchesData.end(),
                           [&](const auto& match) { return match->rule == rule; });
    });
    return best == rules.end() ? nullptr : static_cast<MatchRuleBase*>(*best);
}

// Different tiles of a shape find different parts of it.
void MatchesFinderByTiles::FilterAllMatches() {
    const auto sharesTile = [](const MatchData& a, const MatchData& b) {
        return std::any_of(a.tiles.begin(), a.tiles.end(), [&](const auto& tile) { return Contains(b.tiles, tile); });
    };
    MatchList joined;
    for (const auto& match : matchAdvancedData) {
        MatchList group;
        for (const auto& tile : match->tiles) {
            for (const auto& other : matchAdvancedData) {
                if (Contains(other->tiles, tile)) AddOnce(group, {other});
            }
        }
        // With tiles 1 2 3, 3 4 5 and 5 6 7 in three matches, the first group yields 1 to 5. The
        // second touches both others and adds 6 and 7 to it, and the third brings nothing new.
        // Join makes new objects, so the matches in matchAdvancedData aren't changed while they
        // are being read.
        const std::shared_ptr<MatchData> whole = Join(group);
        const auto known =
            std::find_if(joined.begin(), joined.end(), [&](const auto& one) { return sharesTile(*whole, *one); });
        if (known == joined.end()) {
            joined.push_back(whole);
        } else {
            AddOnce((*known)->tiles, whole->tiles);
        }
    }
    matchAdvancedData = std::move(joined);
}

bool MatchesFinderByTiles::FindSpecialMatches(const TileList& pieces) {
    if (pieces.size() < 2 || !pieces[0] || !pieces[1]) return false;
    InitRules();
    EnableSpecials(true);
    DefaultTile* first = pieces[0];
    DefaultTile* second = pieces[1];
    if (!first->BoardPiece() || !second->BoardPiece() || specialRules.empty()) return false;
    const BoardCoord from = first->BoardPiece()->BoardPosition();
    const BoardCoord to = second->BoardPiece()->BoardPosition();
    const bool areSpecial = Engine::As<ComboTileBase>(first) && Engine::As<ComboTileBase>(second);
    if (from.row != to.row && !(from.col == to.col && areSpecial)) return false;
    if (!first->CanBeMatched() || !second->CanBeMatched()) return false;
    MatchRuleBase* judge = specialRules.front();
    auto* combined = Engine::As<ComboMatchRuleTilesCombined>(judge);
    if (combined ? !combined->CanBeCombined(first, second) : !judge->IsMatchWith(first, second)) return false;

    matchesBatch = {first, second};
    const auto completed = std::find_if(specialRules.begin(), specialRules.end(),
                                        [this](const auto& rule) { return rule->RuleCompleted(matchesBatch); });
    // If no rule completes, the last special one takes the pair, so a pair that got this far still
    // has a rule. The list isn't empty, as was checked above.
    MatchRuleBase* rule = completed == specialRules.end() ? specialRules.back() : *completed;
    matchAdvancedData = {std::make_shared<MatchData>(pieces, rule)};
    return true;
}

void MatchesFinderByTiles::FindPossibleMatches() {
    InitRules();
    EnableSpecials(true);
    const auto* logic = Match3BoardGameLogic::Instance();
    const BoardData* board = logic ? logic->CurrentBoardData() : nullptr;
    if (!board) return;
    // Some rules take in matches that were found before. Those are of the board as it is, not of one with two tiles
    // swapped.
    const MatchList found = std::exchange(matchAdvancedData, {});
    board->ApplyActionToAll([this](Match3BoardPiece* piece) {
        if (piece && piece->Tile()) FindPossiblesMatchesFromTile(piece->Tile());
    });
    matchAdvancedData = found;
}

void MatchesFinderByTiles::FindPossiblesMatchesFromTile(DefaultTile* tile) {
    tile->matchesFromTile.clear();
    Match3BoardPiece* piece = tile->BoardPiece();
    if (!piece) return;
    // A combo tile is searched where it stands, without a trial swap, and CalculateDirection finds
    // the side of its partner.
    if (Engine::As<ComboTileBase>(tile)) {
        FindMatchesIfMove(tile, TileMoveDirection::Count);
        return;
    }
    const std::array<std::pair<Match3BoardPiece*, TileMoveDirection>, 4> targets{
        {{piece->Top(), TileMoveDirection::Top},
         {piece->Bottom(), TileMoveDirection::Bottom},
         {piece->Left(), TileMoveDirection::Left},
         {piece->Right(), TileMoveDirection::Right}}};
    for (const auto& [target, direction] : targets) {
        if (!CanMoveTileAt(tile, target)) continue;
        // The search must see the board as it would be after the move. The second switch has to
        // follow in any case, else the board would stay changed.
        SimulateSwitchTiles(piece, target);
        FindMatchesIfMove(tile, direction);
        SimulateSwitchTiles(piece, target);
    }
}

void MatchesFinderByTiles::FindMatchesIfMove(DefaultTile* tile, TileMoveDirection direction) {
    MatchList matches;
    AddOnce(matches, FindMatchesFromTile(tile));
    if (matches.empty()) return;
    auto move = std::make_shared<PossibleMatchData>();
    move->tile = tile;
    move->tileMovement = direction == TileMoveDirection::Count ? CalculateDirection(tile, matches) : direction;
    move->matchesData = std::move(matches);
    tile->matchesFromTile.push_back(std::move(move));
}

bool MatchesFinderByTiles::CanMoveTileAt(DefaultTile* tile, Match3BoardPiece* cell) {
    return cell && tile->CanMoveAt(cell) && (!cell->Tile() || cell->Tile()->IsUserMoveable());
}

MatchList MatchesFinderByTiles::GetMatchesOfTile(MatchList matches, DefaultTile* tile) {
    // The first tile speaks for its whole match. The list is taken by value, so the caller's own
    // isn't touched.
    std::erase_if(matches, [tile](const auto& match) {
        return match->tiles.empty() || !match->tiles.front() || !match->tiles.front()->IsMatchWith(tile);
    });
    return matches;
}

// One shape at a time, over the whole board.

MatchList MatchesFinderByTiles::ScanRows() {
    return ScanRuns({0, 1});
}

MatchList MatchesFinderByTiles::ScanColumns() {
    return ScanRuns({1, 0});
}

MatchList MatchesFinderByTiles::ScanRuns(BoardCoord step) {
    InitRules();
    MatchList found;
    if (!boardData) return found;
    const auto tileAt = [this](BoardCoord place) {
        const Match3BoardPiece* piece = boardData->At(place);
        return piece ? piece->Tile() : nullptr;
    };
    boardData->ApplyActionToAll([&](Match3BoardPiece* piece) {
        DefaultTile* first = piece ? piece->Tile() : nullptr;
        if (!first) return;
        const auto belongs = [&](BoardCoord place) {
            return tileAt(place) && CheckMatchFromTile(first, tileAt(place));
        };
        // A run is collected only from its first tile. For tiles in columns 2 to 4, column 3 sees
        // column 2 before it and stops here, so the run is found once.
        if (belongs(piece->BoardPosition() - step)) return;
        TileList run;
        // The starting place is tested as well, so a tile that can't be matched leaves the run
        // empty.
        for (BoardCoord place = piece->BoardPosition(); belongs(place); place = place + step)
            run.push_back(tileAt(place));
        if (run.empty()) return;
        const auto rule = std::find_if(normalRules.begin(), normalRules.end(),
                                       [&](const auto& one) { return one->RuleCompleted(run); });
        if (rule != normalRules.end()) found.push_back(std::make_shared<MatchData>(run, *rule));
    });
    return found;
}

MatchList MatchesFinderByTiles::ScanSquares() {
    InitRules();
    matchesDataFromTile.clear();
    if (!boardData) return {};
    boardData->ApplyActionToAll([this](Match3BoardPiece* piece) {
        using enum LinkType;
        // Each tile is tried as the top left corner only, so a square is found once. Squares that
        // overlap aren't joined.
        if (piece && piece->Tile() && CheckSquareFromBoardPiece(piece->Tile(), {Right, Bottom, BottomRight}))
            CollectSquareMatches();
    });
    return matchesDataFromTile;
}

void MatchesFinderByTiles::InitWith(AbstractMatchesFinder* other) {
    AbstractMatchesFinder::InitWith(other);
    if (const auto* byTiles = dynamic_cast<MatchesFinderByTiles*>(other)) matchesBatch = byTiles->matchesBatch;
}

}  // namespace Gemvale::Core::Finder
