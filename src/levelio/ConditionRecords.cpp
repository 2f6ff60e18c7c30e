#include "levelio/ConditionRecords.h"

#include <algorithm>
#include <cstdlib>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/CombinedWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "core/ReflectionUtils.h"
#include "levelio/LevelRecords.h"
#include "levelio/Serializer.h"

namespace Gemvale::Serialization {

// --- Limits ----------------------------------------------------------------------------------------------------------

void AbstractLoseConditionSO::Deserialize(Engine::Component* obj) {
    SerializableObjectWithDataSet::Deserialize(obj);
    // The limit of a whole level stands on no board and keeps its set.
    if (const auto* board = obj->GetInParents<BoardData>()) {
        static_cast<AbstractLoseCondition*>(obj)->SetLoseConditionsSet(board->LoseConditionsSet());
    }
}

std::string AbstractLoseConditionSO::SerializeId(Engine::Component* obj) {
    const auto* set = static_cast<AbstractLoseCondition*>(obj)->LoseConditionsSet();
    return set ? FindId(*set, obj) : SerializableObjectWithDataSet::SerializeId(obj);
}

std::vector<SerializableObject::KeyMember> RescueLoseConditionSO::Keys() const {
    return {{"maxMoves", "MaxMoves"}, {"checkMoves", "CheckMoves"}};
}

std::vector<SerializableObject::KeyMember> TimeLoseConditionSO::Keys() const {
    return {{"maxTime", "MaxTime"}, {"notifyInterval", "NotifyInterval"}};
}

// --- Goals -----------------------------------------------------------------------------------------------------------

void AbstractWinConditionSO::Serialize(Engine::Component* obj) {
    SerializableObjectWithDataSet::Serialize(obj);
    const auto* condition = static_cast<AbstractWinCondition*>(obj);
    isCombined = condition->isCombined;
    isOptional = condition->isOptional;
    isCompleted = condition->isCompleted;
}

void AbstractWinConditionSO::Deserialize(Engine::Component* obj) {
    SerializableObjectWithDataSet::Deserialize(obj);
    auto* condition = static_cast<AbstractWinCondition*>(obj);
    condition->isCombined = isCombined;
    condition->isOptional = isOptional;
    condition->isCompleted = isCompleted;
    if (const auto* board = obj->GetInParents<BoardData>()) condition->SetWinConditionsSet(board->WinConditionsSet());
}

std::string AbstractWinConditionSO::SerializeId(Engine::Component* obj) {
    const auto* set = static_cast<AbstractWinCondition*>(obj)->WinConditionsSet();
    return set ? FindId(*set, obj) : SerializableObjectWithDataSet::SerializeId(obj);
}

void CombinedWinConditionSO::Serialize(Engine::Component* obj) {
    AbstractWinConditionSO::Serialize(obj);
    auto* combined = Engine::As<CombinedWinCondition>(obj);
    if (conditions || !combined || combined->Conditions().empty()) return;
    conditions.emplace();
    for (AbstractWinCondition* part : combined->Conditions()) {
        if (auto record = Serializer::As<AbstractWinConditionSO>(Serializer::Serialize(part)))
            conditions->push_back(record);
    }
}

void CombinedWinConditionSO::Deserialize(Engine::Component* obj) {
    AbstractWinConditionSO::Deserialize(obj);
    auto* combined = Engine::As<CombinedWinCondition>(obj);
    const auto* board = obj->GetInParents<BoardData>();
    if (!combined || !conditions || conditions->empty()) return;
    for (const auto& old : std::exchange(combined->Conditions(), {})) {
        if (old) Engine::DestroyNow(old->Host());
    }
    const WinConditionSet* set = board ? board->WinConditionsSet() : nullptr;
    for (const auto& record : *conditions) {
        auto* part = set && record ? set->InstantiatePrefabById<AbstractWinCondition>(record->id) : nullptr;
        if (!part) continue;
        part->Host()->SetParent(combined->Host(), false);
        combined->Conditions().push_back(part);
        record->Deserialize(part);
    }
}

std::vector<SerializableObject::KeyMember> DestroyTileWinConditionSO::Keys() const {
    return {{"t", "TileType"},   {"c", "TileColor"},           {"tg", "TileGroup"},
            {"min", "MinTiles"}, {"checkC", "CheckTileColor"}, {"checkT", "CheckTileType"}};
}

}  // namespace Gemvale::Serialization

using namespace Gemvale::Serialization;

std::vector<SerializableObject::KeyMember> QP_DestroyHoneyBoardPieceWinConditionSO::Keys() const {
    return {{"md", "minHoneyDestroyed"}};
}

void QP_DestroyHoneyBoardPieceWinConditionSO::CalculateObjectives(const BoardDataSO& board) {
    if (!board.boardPieces || board.boardPieces->empty()) return;
    minHoneyDestroyed = 0;
    std::vector<const BoardPieceSO*> honeyCells;
    for (const auto& piece : *board.boardPieces) {
        if (piece && piece->type == BoardPieceType::HONEY) honeyCells.push_back(piece.get());
    }
    for (const BoardPieceSO* pot : honeyCells) {
        const auto* entries = pot->initialTileSpawnRule && pot->initialTileSpawnRule->ruleEntries
                                  ? &*pot->initialTileSpawnRule->ruleEntries
                                  : nullptr;
        if (!entries || entries->empty() || entries->front().spawnType != TileType::HONEY) continue;
        const int reach = entries->front().health;
        minHoneyDestroyed += int(std::count_if(honeyCells.begin(), honeyCells.end(), [&](const BoardPieceSO* cell) {
            return std::abs(cell->row - pot->row) + std::abs(cell->col - pot->col) <= reach;
        }));
    }
}

class QP_DestroyHoneyBoardPieceWinCondition;  // the game's own; only its name is needed

REGISTER_CLASS(AbstractLoseConditionSO)
REGISTER_CLASS(RescueLoseConditionSO)
REGISTER_CLASS(TimeLoseConditionSO)
REGISTER_CLASS(AbstractWinConditionSO,
               .Named("isCombined", "comb").Named("isOptional", "o").Named("isCompleted", "comp"))
REGISTER_CLASS(CombinedWinConditionSO, .Named("conditions", "conds"))
REGISTER_CLASS(DestroyTileWinConditionSO, .Named("tileType", "t")
                                              .Named("tileColor", "c")
                                              .Named("groupColor", "tg")
                                              .Named("minTiles", "min")
                                              .Named("checkTileColor", "checkC")
                                              .Named("checkTileType", "checkT")
                                              .Named("checkRemove", "checkRem"))
REGISTER_CLASS(QP_DestroyHoneyBoardPieceWinConditionSO, .Named("minHoneyDestroyed", "md"))

BIND_TYPE(CustomSerializerAttribute, AbstractLoseConditionSO, AbstractLoseCondition)
BIND_TYPE(CustomSerializerAttribute, RescueLoseConditionSO, RescueLoseCondition)
BIND_TYPE(CustomSerializerAttribute, TimeLoseConditionSO, TimeLoseCondition)
BIND_TYPE(CustomSerializerAttribute, AbstractWinConditionSO, AbstractWinCondition)
BIND_TYPE(CustomSerializerAttribute, CombinedWinConditionSO, CombinedWinCondition)
BIND_TYPE(CustomSerializerAttribute, DestroyTileWinConditionSO, DestroyTileWinCondition)
BIND_TYPE(CustomSerializerAttribute, QP_DestroyHoneyBoardPieceWinConditionSO, QP_DestroyHoneyBoardPieceWinCondition)
