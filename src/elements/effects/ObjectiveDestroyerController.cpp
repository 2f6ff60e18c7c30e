/*
 * Chooses the board element that a seeking object should head for, by asking a list of rules in
 * order. The rules are copies of templates from the rule set, made from the level's win conditions
 * when the first board is shown and again when the board changes. GetTarget drops finished rules,
 * collects the valid elements and returns the first target a rule offers. The order of the list is
 * therefore the priority.
 */
#include "elements/effects/ObjectiveDestroyerController.h"

#include <algorithm>

#include "board/conditions/CombinedWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/ObjectiveDestroyerRules.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "matching/SpawnTilesBoardControllerBehaviour.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(ObjectiveDestroyerController)

void ObjectiveDestroyerController::InitializeController() {
    Match3BoardGameLogic::Instance()->OnShowBoard.Add(this, &ObjectiveDestroyerController::HandleOnShowBoard);
    Match3BoardGameLogic::Instance()->OnChangeBoard.Add(this, &ObjectiveDestroyerController::HandleOnChangeBoard);
}

void ObjectiveDestroyerController::Clean() {
    // The game logic may already be gone at shutdown, and then there is nothing to unsubscribe
    // from.
    if (!Match3BoardGameLogic::IsInstanceValid()) return;
    Match3BoardGameLogic::Instance()->OnShowBoard.Remove(this, &ObjectiveDestroyerController::HandleOnShowBoard);
    Match3BoardGameLogic::Instance()->OnChangeBoard.Remove(this, &ObjectiveDestroyerController::HandleOnChangeBoard);
}

void ObjectiveDestroyerController::HandleOnShowBoard(BoardData*) {
    // Happens once only. Later boards go through HandleOnChangeBoard, which clears the old rules
    // first; showing again would add a second set to the first.
    Match3BoardGameLogic::Instance()->OnShowBoard.Remove(this, &ObjectiveDestroyerController::HandleOnShowBoard);
    ConfigureDefaultRules();
    InitRules();
}

void ObjectiveDestroyerController::HandleOnChangeBoard(BoardData* previous, BoardData* current) {
    if (!previous || previous == current) return;
    // The list is emptied before the objects are destroyed, so no rule on its way out can still be
    // found in it. Custom rules go as well.
    for (const auto& rule : std::exchange(rules, {})) {
        if (rule) Engine::Destroy(rule->Host());
    }
    ConfigureDefaultRules();
    InitRules();
}

void ObjectiveDestroyerController::ConfigureDefaultRules() {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    // Without a goal the cast gives null, and AddRuleFor then returns without adding anything.
    if (auto* combined = dynamic_cast<CombinedWinCondition*>(goal)) {
        for (const auto& condition : combined->Conditions()) AddRuleFor(condition);
    } else {
        AddRuleFor(goal);
    }
    // Added last, so it is asked only when no rule for a goal has given a target.
    if (ruleSet) AddRule(ruleSet->InstantiateFirstPrefab<RandomObjectiveDestroyerRule>());
}

void ObjectiveDestroyerController::AddRuleFor(AbstractWinCondition* condition) {
    Match3BoardElement* element = condition && ruleSet ? condition->GetConditionTile() : nullptr;
    if (!element) return;
    AbstractObjectiveDestroyerRule* rule = nullptr;
    if (const auto* cell = Engine::As<Match3BoardPiece>(element)) {
        auto* cellRule = BaseSet::InstantiateTransform(ruleSet->GetBoardPieceRule(cell->boardPieceType));
        // The type is written to the copy, so the template in the rule set stays as it is.
        if (cellRule) cellRule->boardPieceType = cell->boardPieceType;
        rule = cellRule;
    } else if (const auto* tile = Engine::As<DefaultTile>(element)) {
        // Of a box the tiles that come out of it are wanted.
        const auto* box = tile->Get<SpawnTilesBoardControllerBehaviour>();
        const Types::TileType type = box ? box->tileTypeToSpawn : tile->TileType();
        const TileColorType color = box ? box->tileColorToSpawn : tile->TileColor();
        const TileObjectiveDestroyerRule* original = ruleSet->GetTileRule(type);
        // A type without a template of its own borrows the one for ordinary tiles, but the copy
        // still gets the wanted type and colour below.
        if (!original) original = ruleSet->GetTileRule(Types::TileType::NORMAL);
        auto* tileRule = BaseSet::InstantiateTransform(original);
        if (tileRule) {
            tileRule->tileType = type;
            tileRule->tileColor = color;
        }
        rule = tileRule;
    }
    if (!rule) return;
    rule->SetWinCondition(condition);
    AddRule(rule);
}

void ObjectiveDestroyerController::InitRules() {
    for (const auto& rule : rules) {
        // Rules already bound to a controller are passed over, so the call can be repeated after
        // adding more.
        if (!rule->ObjectiveDestroyerController) rule->Init(this);
    }
}

void ObjectiveDestroyerController::CleanRules() {
    // Empty references have to go first, because the loop below uses each rule unchecked.
    std::erase(rules, nullptr);
    // RemoveRule erases from rules, which would break a loop running over that same list, so a
    // copy is walked.
    const auto all = rules;
    for (const auto& rule : all) {
        if (rule->IsRuleFinished()) RemoveRule(rule);
    }
}

Match3BoardElement* ObjectiveDestroyerController::GetTarget(Engine::Object* source) {
    CleanRules();
    ElementList elements;
    if (const BoardData* board = BoardData::Current()) {
        board->ApplyActionToAll([&](Match3BoardPiece* cell) {
            if (!cell || !IsValidTarget(source, cell)) return;
            // A cell with a tile is represented by the tile, an empty one by itself, so rules are
            // handed a mix of both.
            elements.push_back(cell->Tile() ? static_cast<Match3BoardElement*>(cell->Tile()) : cell);
        });
    }
    Match3BoardElement* target = FindRuleAndExecute(elements);
    // Null is still returned, so the caller has to cope with having no target.
    if (!target) Debug::LogError("[ObjectiveDestroyerController] Board element to go not found.");
    return target;
}

Match3BoardElement* ObjectiveDestroyerController::FindRuleAndExecute(const ElementList& destroyableElements) {
    for (const auto& rule : rules) {
        if (!rule->IsRuleMet(destroyableElements)) continue;
        // A rule that is met can still offer nothing; the search then goes on with the next one.
        if (Match3BoardElement* target = rule->GetTargetBoardElement(destroyableElements)) return target;
    }
    return nullptr;
}

bool ObjectiveDestroyerController::IsValidTarget(Engine::Object* source, Match3BoardPiece* boardPiece) {
    if (boardPiece->IsRetained()) return false;  // somebody else is on the way there
    const DefaultTile* tile = boardPiece->Tile();
    return tile ? tile->CanBeTargeted(source) : boardPiece->CanBeManaged();
}

void ObjectiveDestroyerController::AddRule(AbstractObjectiveDestroyerRule* rule) {
    if (!rule) return;
    rules.push_back(rule);
    rule->Host()->SetParent(Host());
}

void ObjectiveDestroyerController::RemoveRule(AbstractObjectiveDestroyerRule* rule) {
    // The object is destroyed only if the rule was in the list, so a second call for the same rule
    // does nothing.
    if (std::erase(rules, Engine::Ref(rule)) > 0) Engine::Destroy(rule->Host());
}

void ObjectiveDestroyerController::AddCustomTilesObjectiveDestroyerRule(
    const std::vector<::BoardCoordRefPriority>& boardCoordsTiles) {
    if (boardCoordsTiles.empty() || !ruleSet) return;
    auto* rule = ruleSet->InstantiateFirstPrefab<CustomTilesObjectiveDestroyerRule>();
    if (!rule) return;
    rule->boardCoordsTiles = boardCoordsTiles;
    AddRule(rule);
    // Relies on AddRule having just put the rule at the end: A, B, C becomes C, A, B.
    std::rotate(rules.begin(), rules.end() - 1, rules.end());  // it is asked before the goals
    // Without a board the rule stays unbound until InitRules reaches it when the first board is
    // shown.
    if (BoardData::Current()) rule->Init(this);
}

}  // namespace Gemvale::Core::Controller
