#pragma once

#include "matching/AbstractMatchesFinder.h"

namespace Gemvale::Core::Finder {

// The game's finder. From each tile it follows the rows and columns and the four small squares, lets the rules judge what it
// collected, and joins what belongs together. It also tries every swap that the player could make.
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

protected:
    void Init();
    void InitRules();
    void EnableSpecials(bool flag);

    TileList matchesBatch;
    TileList matchesRowBatch;
    TileList matchesColumnBatch;
    TileList matchesSquareBatch;
    TileList neighbours;
    std::vector<Engine::Ref<MatchRuleBase>> testRules;  // all rules, the last first
    std::vector<Engine::Ref<MatchRuleBase>> specialRules;
    std::vector<Engine::Ref<MatchRuleBase>> normalRules;
    MatchList matchesDataFromTile;
    bool initialized = false;

private:
    BOOST_DESCRIBE_CLASS(MatchesFinderByTiles, (AbstractMatchesFinder), (), (), ())
};

}  // namespace Gemvale::Core::Finder
