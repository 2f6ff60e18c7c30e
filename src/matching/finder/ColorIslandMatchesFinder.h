#pragma once

#include "matching/finder/AbstractMatchesFinder.h"

namespace Gemvale::Core::Finder {

// Finds tiles that hang together, whatever their shape. It knows no moves that the player could make.
class ColorIslandMatchesFinder : public AbstractMatchesFinder {
public:
    bool MatchWithAdjacentsOnly = true;  // else an island reaches over holes that tiles fall through

    bool FindMatches() override;
    // A tile that has been found already gives nothing until the whole board is searched again.
    const MatchList& FindMatchesFromTile(DefaultTile* tile) override;
    // Found islands are destroyed when the board is stable, by the search of the whole board.
    const MatchList& FindMatchesFromTiles(const TileList& pieces, bool enableSpecials) override;
    // Special tiles don't combine here.
    bool FindSpecialMatches(const TileList& /*pieces*/) override { return false; }
    void UpdateMatchCount(const TileList& /*newMatches*/) override {}
    void DestroyAllMatches(bool avoidSpecials) override;
    void InitWith(AbstractMatchesFinder* other) override;

private:
    MatchList FindIsland(DefaultTile* tile);
    void FindRecursiveMatches(DefaultTile* fromTile, TileList& island);
    // Marks them as found.
    TileList GetValidNeighbours(DefaultTile* fromTile);
    bool CheckMatch(DefaultTile* tileA, DefaultTile* tileB) const;
    void ForgetFoundTiles();

    MatchList islands;

    BOOST_DESCRIBE_CLASS(ColorIslandMatchesFinder, (AbstractMatchesFinder), (MatchWithAdjacentsOnly), (), ())
};

}  // namespace Gemvale::Core::Finder
