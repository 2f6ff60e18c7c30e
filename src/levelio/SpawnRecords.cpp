/*
 * Copies the spawn rules of cells from the board's objects into plain records, and rebuilds them
 * from there. From walks down from a rule to its entries and their properties, and ToRule and
 * ToData take the same path back. Lists that are empty on the board are left unset in the record.
 * A goal is held by pointer on the board but by name in the record, so ToRule needs the board to
 * find it again. The registrations at the end give the fields their short names.
 */
#include "levelio/SpawnRecords.h"

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "levelio/BoardElementRecords.h"

namespace Gemvale::Serialization {

std::optional<PropertiesDataSO> PropertiesDataSO::From(const PropertiesData& data) {
    if (data.properties.empty()) return std::nullopt;
    PropertiesDataSO record;
    for (const PropertyData& property : data.properties) {
        // The values are matched to the fields of PropertyDataSO by position. The last two are
        // both strings, so swapping serializedValue and enumTypeName in the class would still
        // compile and mix them up.
        record.properties.push_back({property.name, property.context, property.PropertyType(),
                                     property.SerializedValue(), property.EnumTypeName()});
    }
    return record;
}

PropertiesData PropertiesDataSO::ToData() const {
    PropertiesData data;
    for (const PropertyDataSO& one : properties) {
        PropertyData& property = data.properties.emplace_back();
        property.name = one.name;
        property.context = one.context;
        // In this order: a new kind clears the value.
        property.SetPropertyType(one.propertyType);
        property.SetEnumTypeName(one.enumTypeName);
        property.SetSerializedValue(one.serializedValue);
    }
    return data;
}

TileSpawnRuleInfo TileSpawnRuleInfo::From(const TileSpawnRule& rule) {
    TileSpawnRuleInfo info;
    info.isTileIgnoredByAntiMatchSystems = rule.isTileIgnoredByAntiMatchSystems;
    info.spawnSameTypeAsPrevious = rule.spawnSameTypeAsPrevious;
    info.numberOfExecutions = rule.numberOfExecutions;
    info.continueWithNextSpawnRule = rule.continueWithNextSpawnRule;
    for (const RuleEntry& entry : rule.ruleEntries) {
        // Made on the first entry only, so a rule without entries leaves the list unset. ToRule
        // turns that back into a rule with no entries.
        if (!info.ruleEntries) info.ruleEntries.emplace();
        RuleEntryInfo& one = info.ruleEntries->emplace_back();
        one.spawnType = entry.RuleTileType();
        one.spawnColor = entry.RuleTileColor();
        one.randomType = entry.randomType;
        one.randomColor = entry.randomColor;
        one.health = entry.health;
        one.minDelayForceSpawnRules = entry.minDelayForceSpawnRules;
        one.initialGroup = entry.initialGroup;
        if (!entry.excluyentGroups.empty()) one.excluyentGroups = entry.excluyentGroups;
        // Only the name survives. Goals of one board that share a name can't be told apart
        // afterwards: ToRule takes the first that it meets.
        if (entry.winCondition) one.winCondition = entry.winCondition->Name();
        one.propertiesData = PropertiesDataSO::From(entry.propertiesData);
    }
    return info;
}

// Works in two stages: the plain fields are copied first, then each entry is rebuilt and its goal
// looked up. The goals must already stand below the board when this runs. With no board the rule
// is still complete except for its goals.
std::shared_ptr<TileSpawnRule> TileSpawnRuleInfo::ToRule(const TileSpawnRuleInfo* info, const BoardData* board) {
    auto rule = std::make_shared<TileSpawnRule>();
    if (!info) return rule;
    rule->isTileIgnoredByAntiMatchSystems = info->isTileIgnoredByAntiMatchSystems;
    rule->spawnSameTypeAsPrevious = info->spawnSameTypeAsPrevious;
    rule->numberOfExecutions = info->numberOfExecutions;
    rule->continueWithNextSpawnRule = info->continueWithNextSpawnRule;
    // Drops whatever entries a new rule starts with, and must come before the test below.
    // Information without entries thus gives an empty rule, whereas null information has already
    // returned above with the new rule's own entries.
    rule->ruleEntries.clear();
    if (!info->ruleEntries) return rule;
    for (const RuleEntryInfo& one : *info->ruleEntries) {
        // The reference is good only until the next entry is added, as the vector may then move
        // its contents. Each pass takes a new one.
        RuleEntry& entry = rule->ruleEntries.emplace_back(one.spawnType, one.spawnColor);
        entry.randomType = one.randomType;
        entry.randomColor = one.randomColor;
        entry.health = one.health;
        entry.minDelayForceSpawnRules = one.minDelayForceSpawnRules;
        entry.initialGroup = one.initialGroup;
        if (one.excluyentGroups) entry.excluyentGroups = *one.excluyentGroups;
        if (one.propertiesData) entry.propertiesData = one.propertiesData->ToData();
        // Ends the pass for an entry without a goal, so a field that is copied below this line
        // would be missed for such entries. Put new fields above it.
        if (one.winCondition.empty() || !board) continue;
        for (AbstractWinCondition* condition : board->GetAllInChildren<AbstractWinCondition>()) {
            // When no name fits, the loop runs out and the entry keeps the winCondition that it
            // was made with. Nothing reports this.
            if (condition->Name() != one.winCondition) continue;
            entry.winCondition = condition;
            break;
        }
    }
    return rule;
}

}  // namespace Gemvale::Serialization

// Short names are distinct within a class but not across classes: "t" is propertyType here and
// spawnType in RuleEntryInfo, and "rt" is randomType there but canSpawnRescueTiles in
// TileSpawnerInfo. A new field needs a short name that its own class doesn't use yet.
REGISTER_CLASS(Gemvale::Serialization::PropertyDataSO, .Named("name", "n")
                                                           .Named("context", "c")
                                                           .Named("propertyType", "t")
                                                           .Named("serializedValue", "v")
                                                           .Named("enumTypeName", "et"))
REGISTER_CLASS(Gemvale::Serialization::PropertiesDataSO, .Named("properties", "p"))
REGISTER_CLASS(Gemvale::Serialization::RuleEntryInfo, .Named("spawnType", "t")
                                                          .Named("spawnColor", "c")
                                                          .Named("randomType", "rt")
                                                          .Named("randomColor", "rc")
                                                          .Named("health", "h")
                                                          .Named("minDelayForceSpawnRules", "mdfsr")
                                                          .Named("initialGroup", "g")
                                                          .Named("excluyentGroups", "exg")
                                                          .Named("winCondition", "wc")
                                                          .Named("tile", "tl")
                                                          .Named("propertiesData", "pr"))
REGISTER_CLASS(Gemvale::Serialization::TileSpawnRuleInfo, .TakesAnyNumber("numberOfExecutions")
                                                              .Named("isTileIgnoredByAntiMatchSystems", "iams")
                                                              .Named("spawnSameTypeAsPrevious", "ssap")
                                                              .Named("numberOfExecutions", "noe")
                                                              .Named("continueWithNextSpawnRule", "cnsr")
                                                              .Named("ruleEntries", "re"))
REGISTER_CLASS(Gemvale::Serialization::TileSpawnerInfo, .Named("canSpawnRescueTiles", "rt")
                                                            .Named("checkBoardProbability", "cp")
                                                            .Named("scaleMask", "sm")
                                                            .Named("tileSpawnRules", "sr")
                                                            .Named("possibleSpecialTilesTypes", "pstt"))
