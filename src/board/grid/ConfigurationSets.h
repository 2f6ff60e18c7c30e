#pragma once

#include "board/grid/BaseSet.h"

namespace Gemvale::Core::Data {

// The templates of the tiles that a board may have.
class TileSet : public BaseSet {
public:
    // Without a colour, and when that is to be ignored, the first of its kind in any colour.
    DefaultTile* GetPrefabByTypeAndColor(Types::TileType tileType, TileColorType color, bool ignoreNoneColor) const;
    TileList GetPrefabsByType(Types::TileType tileType) const;

    BOOST_DESCRIBE_CLASS(TileSet, (BaseSet), (), (), ())
};

// Put longer names before names that they contain: a cell's template is found by its name within the cell's.
class BoardPieceSet : public BaseSet {
public:
    using BaseSet::GetPrefabId;
    std::string GetPrefabId(const Engine::SceneObject* gameObject) const override;

    BOOST_DESCRIBE_CLASS(BoardPieceSet, (BaseSet), (), (), ())
};

// The pieces from which the outline of a board is put together.
class BorderSet : public BaseSet {
    BOOST_DESCRIBE_CLASS(BorderSet, (BaseSet), (), (), ())
};

class WinConditionSet : public BaseSet {
    BOOST_DESCRIBE_CLASS(WinConditionSet, (BaseSet), (), (), ())
};

class LoseConditionSet : public BaseSet {
    BOOST_DESCRIBE_CLASS(LoseConditionSet, (BaseSet), (), (), ())
};

class MatchRuleSet : public BaseSet {
    BOOST_DESCRIBE_CLASS(MatchRuleSet, (BaseSet), (), (), ())
};

// In the order of PowerupType.
class PowerUpsSet : public BaseSet {
public:
    static PowerUpsSet* Instance();
    AbstractPowerUp* GetPrefabByPowerUpType(PowerupType powerUpType) const;
    AbstractPowerUp* GetPrefabByPowerUpName(const std::string& name) const;

    BOOST_DESCRIBE_CLASS(PowerUpsSet, (BaseSet), (), (), ())
};

class ObjectiveDestroyerRuleSet : public BaseSet {
public:
    TileObjectiveDestroyerRule* GetTileRule(Types::TileType tileType) const;
    BoardPieceObjectiveDestroyerRule* GetBoardPieceRule(BoardPieceType boardPieceType) const;

    BOOST_DESCRIBE_CLASS(ObjectiveDestroyerRuleSet, (BaseSet), (), (), ())
};

class EmptySet : public Engine::Asset {
    BOOST_DESCRIBE_CLASS(EmptySet, (Engine::Asset), (), (), ())
};

}  // namespace Gemvale::Core::Data
