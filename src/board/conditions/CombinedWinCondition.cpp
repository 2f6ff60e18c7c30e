/*
 * Joins several goals into one, which is reached when each part is either optional or passes its
 * own Check. The parts do the counting; when the static event names one of them, CheckWin runs
 * here and Check asks the parts again. The list of parts has to be filled first, by InitWith, by
 * SetConditions or from the children in InitComponent. Pausing and new objectives are handed down,
 * and questions about tiles, colours and targets are answered from what the parts say.
 */
#include "board/conditions/CombinedWinCondition.h"

#include <algorithm>

#include "board/grid/VZ3Utils.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(CombinedWinCondition)

void CombinedWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    OnConditionUpdatedStatic.Add(this, &CombinedWinCondition::HandleOnConditionUpdatedStatic);
}

void CombinedWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    OnConditionUpdatedStatic.Remove(this, &CombinedWinCondition::HandleOnConditionUpdatedStatic);
}

void CombinedWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    // A list that is already filled is kept as it is; only an empty one is gathered from the
    // children.
    if (conditions.empty()) {
        for (AbstractWinCondition* part : GetAllInChildren<AbstractWinCondition>()) conditions.push_back(part);
    }
    // This goal must not stay in its own list, or the InitComponent call below would never end.
    // With the nulls gone as well, the loop can use each part unchecked.
    std::erase_if(conditions, [this](const auto& part) { return !part || part == this; });
    for (const auto& part : conditions) {
        part->isCombined = true;
        part->InitComponent();
    }
}

void CombinedWinCondition::HandleOnConditionUpdatedStatic(AbstractWinCondition* obj) {
    if (std::find(conditions.begin(), conditions.end(), Engine::Ref<AbstractWinCondition>(obj)) != conditions.end()) {
        CheckWin();
    }
}

void CombinedWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<CombinedWinCondition*>(other);
    if (!source) return;
    // The copies of its parts, where they are its children: the template's own would count for nobody.
    conditions.clear();
    for (AbstractWinCondition* part : GetAllInChildren<AbstractWinCondition>(true)) {
        if (part != this) conditions.push_back(part);
    }
    // With no goals among the children, both lists refer to the same part objects, so a count made
    // in one shows in the other.
    if (conditions.empty()) conditions = source->conditions;
}

bool CombinedWinCondition::ConditionIsTrue(AbstractWinCondition* obj) const {
    // A null part counts as not reached and keeps the whole goal open. An optional part passes
    // without its Check being called.
    return obj && (obj->isOptional || obj->Check());
}

bool CombinedWinCondition::IsConditionCompleted(AbstractWinCondition* condition) const {
    return ConditionIsTrue(condition);
}

float CombinedWinCondition::CalculateObjectiveProgress() {
    const float parts = float(conditions.size());
    // Four parts with one left give (4 - 1) / 4 = 0.75; a part that is half done adds nothing.
    return Share(parts - float(GetObjectivesLeft()), parts);
}

bool CombinedWinCondition::Check() {
    return GetObjectivesLeft() == 0;
}

int CombinedWinCondition::GetObjectivesLeft() {
    // Each is asked: asking notes down which are done.
    return int(std::count_if(conditions.begin(), conditions.end(),
                             [this](const auto& part) { return !ConditionIsTrue(part); }));
}

void CombinedWinCondition::Pause(bool pause) {
    AbstractWinCondition::Pause(pause);
    // Parts such as DestroyTileWinCondition look at their own paused flag, so setting it here
    // alone would leave them counting.
    for (const auto& part : conditions) {
        if (part) part->Pause(pause);
    }
}

void CombinedWinCondition::SetObjective(int objective) {
    // The number is not divided: an objective of 20 asks 20 of each part.
    for (const auto& part : conditions) {
        if (part) part->SetObjective(objective);
    }
}

std::string CombinedWinCondition::GetWinCondTypeDescription() {
    return "Combined Conditions";
}
std::string CombinedWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

std::string CombinedWinCondition::GetCurrentStatusString() {
    std::string parts;
    for (const auto& part : conditions) {
        if (part) parts += (parts.empty() ? "[" : ", [") + part->GetCurrentStatusString() + "]";
    }
    return GetWinCondTypeDescription() + ": " + parts;
}

bool CombinedWinCondition::ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                                          AbstractWinCondition*& winCondition) {
    for (const auto& part : conditions) {
        if (part && part->ContainsTileOf(tileType, tileColor, winCondition)) return true;
    }
    // A part may write itself into winCondition even when it answers false, so the leftover is
    // cleared before saying no.
    winCondition = nullptr;
    return false;
}

ElementList CombinedWinCondition::GetConditionTiles() {
    ElementList tiles;
    // A null part still adds an entry, which keeps the tiles in step with the parts by index.
    for (const auto& part : conditions) tiles.push_back(part ? part->GetConditionTile() : nullptr);
    return tiles;
}

Match3BoardElement* CombinedWinCondition::GetConditionTile() {
    return VZ3Utils::GetRandomElement(GetConditionTiles());
}

std::vector<TileColorType> CombinedWinCondition::GetWinConditionColors() {
    std::vector<TileColorType> colors;
    for (const auto& part : conditions) {
        if (!part) continue;
        for (const TileColorType color : part->GetWinConditionColors()) {
            // Keeps the order of first appearance: parts wanting red and blue, then blue and
            // green, give red, blue, green.
            if (std::find(colors.begin(), colors.end(), color) == colors.end()) colors.push_back(color);
        }
    }
    return colors;
}

Match3BoardElement* CombinedWinCondition::GetRandomElementTarget() {
    // One part is drawn and no other is tried, so null can come back although another part has a
    // target.
    AbstractWinCondition* part = VZ3Utils::GetRandomElement(conditions);
    return part ? part->GetRandomElementTarget() : nullptr;
}

}  // namespace Gemvale::Core::Data::Condition
