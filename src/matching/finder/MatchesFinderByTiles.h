#pragma once

#include <array>

#include "matching/finder/AbstractMatchesFinder.h"

namespace Gemvale::Core::Finder {

// The game's finder. From each tile it follows the rows and columns and the four small squares, lets the rules judge
// what it collected, and joins what belongs together. It also tries every swap that the player could make.
class MatchesFinderByTiles : public AbstractMatchesFinder {
public:
    bool FindMatches() override;
    const MatchList& FindMatchesFromTile(DefaultTile* tile) override;
    const MatchList& FindMatchesFromTiles(const TileList& pieces, bool enableSpecials) override;
    bool FindSpecialMatches(const TileList& pieces) override;
    void UpdateMatchCount(const TileList& newMatches) override;
    void InitWith(AbstractMatchesFinder* other) override;
    virtual void CleanAndSortMatches();

    // Leaves in each tile the moves that it can make.
    void FindPossibleMatches();
    // The rule of these matches that comes first, or none.
    MatchRuleBase* GetBestRuleOfMatches(const MatchList& matchesData) const;
    // One match of all their tiles, with the best of their rules.
    std::shared_ptr<MatchData> Join(const MatchList& matches) const;
    // Those whose first tile matches this one.
    static MatchList GetMatchesOfTile(MatchList matches, DefaultTile* tile);
    static bool CanMoveTileAt(DefaultTile* tile, Match3BoardPiece* cell);

    // The board's matches of one shape, not joined with others.
    MatchList ScanRows();
    MatchList ScanColumns();
    MatchList ScanSquares();

protected:
    using RuleList = std::vector<Engine::Ref<MatchRuleBase>>;

    // Sorts the rules by what they are asked. Once; later changes of the list don't count.
    void InitRules();
    void EnableSpecials(bool flag);

    // What was collected around the tile that is being looked at, itself first.
    TileList matchesBatch;
    TileList matchesRowBatch;
    TileList matchesColumnBatch;
    TileList matchesSquareBatch;
    RuleList specialRules;  // in order of priority, like all others
    RuleList normalRules;
    MatchList matchesDataFromTile;
    bool initialized = false;

private:
    void StartSearch();
    void CheckTotalMatchesFromBoardTile(const Engine::Ref<DefaultTile>& tile);
    void CheckForSquareMatches(const Engine::Ref<DefaultTile>& tile);
    bool CheckSquareFromBoardPiece(const Engine::Ref<DefaultTile>& tile, const std::array<LinkType, 3>& others);
    void CollectSquareMatches();
    MatchList ScanRuns(BoardCoord step);
    bool CheckMatchFromTile(DefaultTile* current, DefaultTile* target) const;
    void FilterAllMatches();
    void FindPossiblesMatchesFromTile(DefaultTile* tile);
    void FindMatchesIfMove(DefaultTile* tile, TileMoveDirection direction);

    BOOST_DESCRIBE_CLASS(MatchesFinderByTiles, (AbstractMatchesFinder), (), (), ())
};

}  // namespace Gemvale::Core::Finder
