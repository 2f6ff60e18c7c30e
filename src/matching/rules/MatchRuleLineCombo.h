#pragma once

#include "matching/rules/MatchRuleComboBase.h"

namespace Gemvale::Core::Finder {

template <class T>
class Pool;

// A line longer than three.
class MatchRuleLineCombo : public MatchRuleComboBase {
public:
    Types::TileType specialTileForRow = Types::TileType::NORMAL;
    Types::TileType specialTileForColumn = Types::TileType::NORMAL;
    std::shared_ptr<Pool<std::shared_ptr<TileList>>> listPool;  // none until it is asked for

    // The row and the column that hold most of the tiles.
    static std::pair<TileList, TileList> GetHorizontalAndVerticalTiles(const TileList& tiles);
    void CreatePool();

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

    bool RuleCompleted(TileList& tilesList) override;
    DefaultTile* GetTileForCombo(const TileList& tileList) override;
    Match3BoardPiece* GetBoardPieceDefaultForAction(const TileList& tileList) override;

    BOOST_DESCRIBE_CLASS(MatchRuleSquare, (MatchRuleComboBase), (specialTileForSquare), (), ())
};

}  // namespace Gemvale::Core::Finder
