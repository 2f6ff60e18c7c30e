#pragma once

#include <optional>

#include "board/spawning/PropertiesData.h"

namespace Gemvale::Core::Data {

// One of the things that a spawn rule may put into a cell.
class RuleEntry {
public:
    RuleEntry() = default;
    explicit RuleEntry(Types::TileType _spawnType) : spawnType(_spawnType) {}
    RuleEntry(Types::TileType _type, TileColorType _spawnColor) : spawnType(_type), spawnColor(_spawnColor) {}
    RuleEntry(Types::TileType _spawnType, TileColorType _spawnColor, ColorSelectionMethod /*_colorSelection*/,
              bool _randomColor, int _initialGroup = -1)
        : spawnType(_spawnType), spawnColor(_spawnColor), randomColor(_randomColor), initialGroup(_initialGroup) {}

    Types::TileType spawnType = Types::TileType::NORMAL;
    TileColorType spawnColor = TileColorType::None;
    bool randomColor = true;
    bool randomType = true;
    int health = -1;                                            // negative: what the template says
    int initialGroup = -1;                                      // cells of one group share a colour
    std::vector<int> excluyentGroups;                           // whose colours it keeps away from
    Engine::Ref<Condition::AbstractWinCondition> winCondition;  // gives the group the colour of its goal
    float minDelayForceSpawnRules = 1;
    PropertiesData propertiesData;
    Engine::Ref<BoardData> boardData;

    Types::TileType RuleTileType() const { return spawnType; }
    void SetRuleTileType(Types::TileType value) { spawnType = value; }
    TileColorType RuleTileColor() const { return spawnColor; }
    void SetRuleTileColor(TileColorType value) { spawnColor = value; }

    // A template of the catalogue, or none.
    DefaultTile* GetRandomTile(bool excluyentColors, bool checkBoardProbability) const;
    TileColorType GetGroupColor() const;
    // The same kind, and the same colour or a drawn one on either side.
    bool Equals(const RuleEntry& other) const;

    BOOST_DESCRIBE_CLASS(RuleEntry, (),
                         (spawnType, spawnColor, randomColor, randomType, health, initialGroup, excluyentGroups,
                          winCondition, minDelayForceSpawnRules, propertiesData),
                         (), ())
};

// What to put into a cell: each time one of its entries is drawn. A rule can run out, and then leaves the list that
// holds it.
class TileSpawnRule : public Engine::Record {
public:
    using List = std::vector<std::shared_ptr<TileSpawnRule>>;

    TileSpawnRule() = default;
    explicit TileSpawnRule(List* ownerList) : ownerList(ownerList) {}

    bool isTileIgnoredByAntiMatchSystems = false;
    List* ownerList = nullptr;  // holds this rule, and so outlives it
    std::vector<RuleEntry> ruleEntries{RuleEntry()};
    std::optional<RuleEntry> spawnedEntry;
    Types::TileType spawnedType = Types::TileType::NORMAL;
    TileColorType spawnedColor = TileColorType::None;
    bool continueWithNextSpawnRule = true;
    bool spawnSameTypeAsPrevious = false;
    int numberOfExecutions = -1;  // negative: for ever
    Engine::Ref<BoardData> boardData;

    // Draws from these entries, and takes out those that give nothing; without them from a copy of its own.
    DefaultTile* SpawnNewTile(bool isBoardSetup, std::vector<RuleEntry>* entries, TileSpawnerBehaviour* spawner);
    // May end this rule's life: the caller holds it.
    void EndSpawnRule();
    bool ShouldSpawnedTileIgnoreAntiMatchSystems() const;
    // Its own entries, once for each of the others that equals them.
    std::vector<RuleEntry> CompareRuleEntries(const std::vector<RuleEntry>& others) const;
    int GetGroup() const { return ruleEntries.empty() ? -1 : ruleEntries.front().initialGroup; }

    BOOST_DESCRIBE_CLASS(TileSpawnRule, (Engine::Record),
                         (isTileIgnoredByAntiMatchSystems, ruleEntries, continueWithNextSpawnRule,
                          spawnSameTypeAsPrevious, numberOfExecutions),
                         (), ())
};

}  // namespace Gemvale::Core::Data
