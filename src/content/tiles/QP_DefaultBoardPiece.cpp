#include "content/tiles/QP_DefaultBoardPiece.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/tiles/RescueTile.h"

REGISTER_CLASS(QP_DefaultBoardPiece)
REGISTER_CLASS(QP_DefaultBoardPiece::TileTypeIndicator, .As("QP_DefaultBoardPiece+TileTypeIndicator"))

namespace {

void AddOnce(Engine::SceneObject* object, std::string_view className) {
    const Engine::ClassInfo* info = Engine::Register::Find(className);
    if (!info) return;
    const auto& components = object->Components();
    if (std::any_of(components.begin(), components.end(), [&](auto* one) { return Engine::IsA(*one, *info); })) return;
    object->AddComponent(*info);
}

}  // namespace

void QP_DefaultBoardPiece::InitComponent(bool forceInit) {
    Match3BoardPiece::InitComponent(forceInit);
    const bool announces =
        ContainsSpecialSpawnType<RescueTile>() ||
        std::any_of(typesToShowSpawnIndicator.begin(), typesToShowSpawnIndicator.end(),
                    [this](const auto& entry) { return ContainsSpecialSpawnType(entry.type, entry.checkProbability); });
    if (announces) AddOnce(Host(), "QP_SpawnDropperIndicator");
    if (DropperActive) AddOnce(Host(), "QP_DropperBehaviour");
}

const std::vector<TileType>* QP_DefaultBoardPiece::SpecialSpawnTypes() const {
    const auto* spawner = IsTileSpawner() ? Get<TileSpawnerBehaviour>() : nullptr;
    return spawner ? &spawner->possibleSpecialTilesTypes : nullptr;
}

bool QP_DefaultBoardPiece::ContainsSpecialSpawnType(TileType tileType, bool checkProbability) const {
    const auto* types = SpecialSpawnTypes();
    if (!types || std::find(types->begin(), types->end(), tileType) == types->end()) return false;
    if (!checkProbability) return true;
    const auto* chances = Board() ? Board()->ProbabilisticBoardController() : nullptr;
    return chances && chances->CanSpawnType(tileType);
}

bool QP_DefaultBoardPiece::ContainsSpecialSpawnClass(const Engine::ClassInfo& tileClass) const {
    const auto* types = SpecialSpawnTypes();
    const TileSet* catalogue = Board() ? Board()->TileSet() : nullptr;
    if (!types || !catalogue) return false;
    return std::any_of(types->begin(), types->end(), [&](TileType type) {
        const DefaultTile* source = catalogue->GetPrefabByTypeAndColor(type, TileColorType::None, true);
        return source && Engine::IsA(*source, tileClass);
    });
}
