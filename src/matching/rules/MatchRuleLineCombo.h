#pragma once

#include "matching/rules/MatchRuleComboBase.h"

namespace Gemvale::Core::Finder {

// A line longer than three.
class MatchRuleLineCombo : public MatchRuleComboBase {
public:
    Types::TileType specialTileForRow = Types::TileType::NORMAL;
    Types::TileType specialTileForColumn = Types::TileType::NORMAL;

    MatchRuleLineCombo() { ShouldSpawnNewTile = true; }

    // Leaves the line alone when only one tile lies beside it.
    bool RuleCompleted(TileList& tilesList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;
    Match3BoardPiece* GetBoardPieceDefaultForAction(const TileList& tileList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleLineCombo, (MatchRuleComboBase), (specialTileForRow, specialTileForColumn), (), ())
};

// Four tiles in a square.
class MatchRuleSquare : public MatchRuleComboBase {
public:
    Types::TileType specialTileForSquare = Types::TileType::NORMAL;

    MatchRuleSquare() { ShouldSpawnNewTile = true; }

    bool RuleCompleted(TileList& tilesList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;
    Match3BoardPiece* GetBoardPieceDefaultForAction(const TileList& tileList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleSquare, (MatchRuleComboBase), (specialTileForSquare), (), ())
};

}  // namespace Gemvale::Core::Finder
