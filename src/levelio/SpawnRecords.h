#pragma once

#include <optional>

#include "board/spawning/TileSpawnRule.h"
#include "levelio/SerializableObject.h"

namespace Gemvale::Serialization {

class DefaultTileSO;

// A value that a spawn entry sets on the tiles it makes.
class PropertyDataSO {
public:
    std::string name;
    PropertyContext context = PropertyContext::NONE;
    Data::PropertyType propertyType = Data::PropertyType::BOOL;
    std::string serializedValue;
    std::string enumTypeName;

    BOOST_DESCRIBE_CLASS(PropertyDataSO, (), (name, context, propertyType, serializedValue, enumTypeName), (), ())
};

class PropertiesDataSO {
public:
    std::vector<PropertyDataSO> properties;

    static std::optional<PropertiesDataSO> From(const PropertiesData& data);  // none when there are no properties
    PropertiesData ToData() const;

    BOOST_DESCRIBE_CLASS(PropertiesDataSO, (), (properties), (), ())
};

// A tile that a rule may make, and when.
class RuleEntryInfo {
public:
    Types::TileType spawnType = Types::TileType::NORMAL;
    TileColorType spawnColor = TileColorType::None;
    bool randomType = true;
    bool randomColor = true;
    int health = -1;
    float minDelayForceSpawnRules = 0;
    int initialGroup = -1;
    std::optional<std::vector<int>> excluyentGroups;
    std::string winCondition;             // name of a goal of the same board
    std::shared_ptr<DefaultTileSO> tile;  // what stood there when the file was written; the type and colour say enough
    std::optional<PropertiesDataSO> propertiesData;

    BOOST_DESCRIBE_CLASS(RuleEntryInfo, (),
                         (spawnType, spawnColor, randomType, randomColor, health, minDelayForceSpawnRules, initialGroup,
                          excluyentGroups, winCondition, tile, propertiesData),
                         (), ())
};

// A step in the order in which a cell makes its tiles.
class TileSpawnRuleInfo {
public:
    bool isTileIgnoredByAntiMatchSystems = false;
    bool spawnSameTypeAsPrevious = false;
    int numberOfExecutions = -1;
    bool continueWithNextSpawnRule = true;
    std::optional<std::vector<RuleEntryInfo>> ruleEntries;

    static TileSpawnRuleInfo From(const TileSpawnRule& rule);
    // Without information the rule is a new one, which fills the cell with any tile.
    static std::shared_ptr<TileSpawnRule> ToRule(const TileSpawnRuleInfo* info, const BoardData* board);

    BOOST_DESCRIBE_CLASS(TileSpawnRuleInfo, (),
                         (isTileIgnoredByAntiMatchSystems, spawnSameTypeAsPrevious, numberOfExecutions,
                          continueWithNextSpawnRule, ruleEntries),
                         (), ())
};

// What makes a cell a source of new tiles.
class TileSpawnerInfo {
public:
    bool canSpawnRescueTiles = false;  // has no meaning any more
    bool checkBoardProbability = false;
    bool scaleMask = false;
    std::optional<std::vector<TileSpawnRuleInfo>> tileSpawnRules;
    std::optional<std::vector<Types::TileType>> possibleSpecialTilesTypes;

    BOOST_DESCRIBE_CLASS(TileSpawnerInfo, (),
                         (canSpawnRescueTiles, checkBoardProbability, scaleMask, tileSpawnRules,
                          possibleSpecialTilesTypes),
                         (), ())
};

}  // namespace Gemvale::Serialization
