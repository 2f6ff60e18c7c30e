#include "board/spawning/TileSpawnRule.h"

#include <algorithm>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(RuleEntry)
REGISTER_CLASS(TileSpawnRule)

bool RuleEntry::Equals(const RuleEntry& other) const {
    return spawnType == other.spawnType && (spawnColor == other.spawnColor || randomColor || other.randomColor);
}

TileColorType RuleEntry::GetGroupColor() const {
    if (initialGroup == -1 || !boardData || !boardData->Provider()) return TileColorType::None;
    const auto& groups = boardData->Provider()->tileGroups;
    const auto found = groups.find(initialGroup);
    return found == groups.end() ? TileColorType::None : found->second;
}

DefaultTile* RuleEntry::GetRandomTile(bool excluyentColors, bool checkBoardProbability) const {
    BoardDataProvider* provider = boardData ? boardData->Provider() : nullptr;
    ProbabilisticBoardController* chances = boardData ? boardData->ProbabilisticBoardController() : nullptr;
    if (!provider || !chances) {
        Debug::LogError("[RuleEntry] Null board data");
        return nullptr;
    }
    std::vector<TileColorType> excluded;
    DefaultTile* ofGroup = nullptr;
    if (initialGroup != -1) {
        if (const TileColorType groupColor = GetGroupColor(); groupColor != TileColorType::None) {
            ofGroup = provider->GetTilePrefabOfColor(groupColor);
            if (randomType || (ofGroup && ofGroup->TileType() == spawnType)) return ofGroup;
        } else {
            for (const auto& [group, color] : provider->tileGroups) {
                const bool known = std::find(excluded.begin(), excluded.end(), color) != excluded.end();
                if (!known && color != spawnColor) excluded.push_back(color);
            }
        }
    }
    if (excluyentColors) {
        const auto colors = provider->GetColorsForGroups(excluyentGroups);
        excluded.insert(excluded.end(), colors.begin(), colors.end());
    }
    const auto* exclusion = excluded.empty() ? nullptr : &excluded;
    int row = -1;
    if (randomColor) {
        row = randomType ? chances->GetRandomTilePrefab(exclusion)
                         : chances->GetRandomTileColorForType(spawnType, exclusion);
    } else if (randomType) {
        row = chances->GetRandomTileTypeForColor(spawnColor, exclusion);
    } else {
        if (std::find(excluded.begin(), excluded.end(), spawnColor) != excluded.end()) return nullptr;
        row = chances->GetTile(spawnType, spawnColor, exclusion, checkBoardProbability);
    }
    return row == -1 ? ofGroup : provider->GetTilePrebabForIndex(row);
}

DefaultTile* TileSpawnRule::SpawnNewTile(bool isBoardSetup, std::vector<RuleEntry>* entries,
                                         TileSpawnerBehaviour* spawner) {
    if (!boardData) {
        Debug::LogError("[TileSpawnRule] NULL BOARD DATA");
        return nullptr;
    }
    std::vector<RuleEntry> copy;
    if (!entries) {
        copy = ruleEntries;
        entries = &copy;
    }
    RuleEntry entry;
    const DefaultTile* prefab = nullptr;
    while (!prefab) {
        const bool useExclusions = !entries->empty();
        const std::vector<RuleEntry>& options = useExclusions ? *entries : ruleEntries;
        if (options.empty()) return nullptr;
        entry = options[Engine::Random::Int(0, int(options.size()))];
        entry.boardData = boardData;
        spawnedEntry = entry;
        prefab = entry.GetRandomTile(useExclusions, spawner && spawner->checkBoardProbability);
        if (prefab) break;
        const auto failed =
            std::find_if(entries->begin(), entries->end(), [&](const RuleEntry& one) { return one.Equals(entry); });
        if (failed != entries->end()) entries->erase(failed);
        if (entries->empty()) return nullptr;
    }
    spawnedType = prefab->TileType();
    spawnedColor = prefab->TileColor();
    const bool startsGroup = entry.initialGroup != -1 && entry.GetGroupColor() == TileColorType::None;

    if (ownerList && !ownerList->empty() && numberOfExecutions > 0 && --numberOfExecutions == 0) {
        EndSpawnRule();
        if (spawner) spawner->currentSpawnRuleIdx = std::max(spawner->currentSpawnRuleIdx - 1, 0);
    }
    DefaultTile* tile = boardData->BoardRenderer()->SpawnSpecificTile(spawnedType, spawnedColor, entry.propertiesData,
                                                                      isBoardSetup, entry.health, false);
    if (!tile) return nullptr;
    if (startsGroup) boardData->Provider()->tileGroups[entry.initialGroup] = tile->TileColor();
    if (const TileColorType color = entry.GetGroupColor(); color != TileColorType::None) tile->SetTileColor(color);
    return tile;
}

void TileSpawnRule::EndSpawnRule() {
    if (!ownerList) return;
    const auto self =
        std::find_if(ownerList->begin(), ownerList->end(), [this](const auto& rule) { return rule.get() == this; });
    if (self != ownerList->end()) ownerList->erase(self);
}

bool TileSpawnRule::ShouldSpawnedTileIgnoreAntiMatchSystems() const {
    return ruleEntries.size() == 1 && !ruleEntries.front().randomColor;
}

std::vector<RuleEntry> TileSpawnRule::CompareRuleEntries(const std::vector<RuleEntry>& others) const {
    std::vector<RuleEntry> equal;
    for (const RuleEntry& entry : ruleEntries) {
        for (const RuleEntry& other : others) {
            if (entry.Equals(other)) equal.push_back(entry);
        }
    }
    return equal;
}

}  // namespace Gemvale::Core::Data
