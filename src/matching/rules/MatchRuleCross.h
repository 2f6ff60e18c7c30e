#pragma once

#include "matching/rules/MatchRuleComboBase.h"

namespace Gemvale::Core::Finder {

// What crosses and corners have in common. They take in another match through the same tile.
class MatchRuleCrossing : public MatchRuleComboBase {
public:
    MatchRuleCrossing();

    Match3BoardPiece* GetBoardPieceDefaultForAction(const TileList& tileList) override;

protected:
    // Adds the tiles of the first match of another rule that goes through this tile, and takes it off the list of found
    // ones.
    void AbsorbMatch(const Engine::Ref<DefaultTile>& crossing, TileList& tilesList);

private:
    BOOST_DESCRIBE_CLASS(MatchRuleCrossing, (MatchRuleComboBase), (), (), ())
};

// Two lines that cross: a plus or a T.
class MatchRuleCross : public MatchRuleCrossing {
public:
    Types::TileType specialTileForCross = Types::TileType::NORMAL;

    // Leaves only tiles that lie in a line of three, whatever it answers.
    bool RuleCompleted(TileList& tilesList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleCross, (MatchRuleCrossing), (specialTileForCross), (), ())
};

// Two lines that meet at their ends.
class MatchRuleL : public MatchRuleCrossing {
public:
    Types::TileType specialTileForL = Types::TileType::NORMAL;

    bool RuleCompleted(TileList& tilesList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleL, (MatchRuleCrossing), (specialTileForL), (), ())
};

}  // namespace Gemvale::Core::Finder
