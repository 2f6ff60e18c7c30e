/*
 * Gathers touching tiles that the rules match into islands by a recursive walk over the four
 * straight links of each cell. The match count of a tile serves as the mark that it has been
 * visited, so FindMatches wipes the counts before and after its sweep. Results for the whole board
 * go to matchAdvancedData, while searches from single tiles fill islands; DestroyAllMatches takes
 * an empty matchAdvancedData as the sign of a swap.
 */
#include "matching/finder/ColorIslandMatchesFinder.h"

#include <algorithm>
#include <cstdlib>

#include "board/grid/BoardData.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/rules/MatchRuleBase.h"

// A tile with a match count is part of an island already.
namespace Gemvale::Core::Finder {

REGISTER_CLASS(ColorIslandMatchesFinder)

bool ColorIslandMatchesFinder::FindMatches() {
    matchAdvancedData.clear();
    if (!boardData) return false;
    ForgetFoundTiles();
    // Rows below BottomRow are left out, and FindIsland and GetValidNeighbours keep to the same
    // limit.
    const int lastRow = std::min(boardData->NumRows() - 1, boardData->BottomRow());
    for (int column = 0; column < boardData->NumColumns(); column++) {
        for (int row = 0; row <= lastRow; row++) {
            const Match3BoardPiece* piece = boardData->At(row, column);
            if (!piece || !piece->Tile()) continue;
            for (const auto& island : FindIsland(piece->Tile())) matchAdvancedData.push_back(island);
        }
    }
    ForgetFoundTiles();
    return MatchesFound();
}

void ColorIslandMatchesFinder::ForgetFoundTiles() {
    boardData->ApplyActionToAll([](Match3BoardPiece* piece) {
        if (piece && piece->Tile()) piece->Tile()->ResetMatchCountDirections();
    });
}

const MatchList& ColorIslandMatchesFinder::FindMatchesFromTile(DefaultTile* tile) {
    islands = FindIsland(tile);
    return islands;
}

const MatchList& ColorIslandMatchesFinder::FindMatchesFromTiles(const TileList& pieces, bool /*enableSpecials*/) {
    islands.clear();
    for (const auto& tile : pieces) {
        for (const auto& island : FindIsland(tile)) islands.push_back(island);
    }
    return islands;
}

MatchList ColorIslandMatchesFinder::FindIsland(DefaultTile* tile) {
    const Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    if (!piece || !boardData || piece->BoardPosition().row > boardData->BottomRow() || tile->HasMatchCount()) return {};
    TileList island;
    FindRecursiveMatches(tile, island);
    // The first rule that accepts the island takes it. If none does, the tiles keep their marks,
    // so a sweep doesn't walk the same island again from its other tiles.
    for (const auto& rule : rules) {
        if (rule && rule->RuleCompleted(island)) return {std::make_shared<MatchData>(island, rule)};
    }
    return {};
}

void ColorIslandMatchesFinder::FindRecursiveMatches(DefaultTile* fromTile, TileList& island) {
    island.push_back(fromTile);
    // Neighbours are marked before any of them is entered, and the first tile before the recursion
    // starts. That keeps each tile in the island once and ends the recursion, even where tiles
    // form a ring.
    const TileList neighbours = GetValidNeighbours(fromTile);
    if (!fromTile->HasMatchCount()) fromTile->matchCount[int(TileMoveDirection::Left)]++;
    for (const auto& neighbour : neighbours) FindRecursiveMatches(neighbour, island);
}

TileList ColorIslandMatchesFinder::GetValidNeighbours(DefaultTile* fromTile) {
    const Match3BoardPiece* from = fromTile->BoardPiece();
    TileList neighbours;
    for (const LinkType side : {LinkType::Top, LinkType::Right, LinkType::Bottom, LinkType::Left}) {
        const Match3BoardPiece* piece = from->GetLink(side);
        if (!piece || piece->BoardPosition().row > boardData->BottomRow()) continue;
        const BoardCoord way = piece->BoardPosition() - from->BoardPosition();
        // A link can lead past cells. From row 2 to row 4 the distance is 2, so with adjacents
        // only the tile isn't joined.
        if (MatchWithAdjacentsOnly && std::max(std::abs(way.row), std::abs(way.col)) > 1) continue;
        if (!CheckMatch(fromTile, piece->Tile())) continue;
        piece->Tile()->matchCount[int(Match3BoardPiece::LinkToDirection(side))]++;
        neighbours.push_back(piece->Tile());
    }
    return neighbours;
}

bool ColorIslandMatchesFinder::CheckMatch(DefaultTile* tileA, DefaultTile* tileB) const {
    return tileB && !tileB->HasMatchCount() && std::any_of(rules.begin(), rules.end(), [&](const auto& rule) {
               return rule && rule->IsMatchWith(tileA, tileB);
           });
}

// A swap leaves its islands to the next search of the whole board. That board has been stable already, before the tiles
// had changed places, so it is kept busy until it can be searched anew. Not after a cascade that was cut short: it
// would begin again.
void ColorIslandMatchesFinder::DestroyAllMatches(bool avoidSpecials) {
    // Has to be read first, since the base call empties the list.
    const bool isAfterSwap = matchAdvancedData.empty();
    AbstractMatchesFinder::DestroyAllMatches(avoidSpecials);
    if (isAfterSwap) Engine::StartRoutine(this, ReleaseOnNextStep(StabilityHold(this)));
    Debug::Log("[ColorIslandMatchesFinder] DestroyAllMatches -> Destroy nothing");
}

void ColorIslandMatchesFinder::InitWith(AbstractMatchesFinder* other) {
    AbstractMatchesFinder::InitWith(other);
    // Another kind of finder has no such setting, and this one then keeps its own.
    const auto* island = dynamic_cast<ColorIslandMatchesFinder*>(other);
    if (island) MatchWithAdjacentsOnly = island->MatchWithAdjacentsOnly;
}

}  // namespace Gemvale::Core::Finder
