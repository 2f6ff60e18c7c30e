#include "board/spawning/TileProvider.h"

#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(TileProvider)

void TileProvider::OnEnable() {
    tilePrefabsByColor.clear();
    tilePrefabsByType.clear();
    for (const auto& prefab : tilesPrefabs) {
        if (!prefab) continue;
        tilePrefabsByColor[prefab->TileColor()].push_back(prefab);
        tilePrefabsByType[prefab->TileType()].push_back(prefab);
    }
}

DefaultTile* TileProvider::GetTile(Types::TileType tileType, TileColorType tileColor) {
    for (const auto& prefab : tilePrefabsByType[tileType]) {
        if (prefab->TileColor() == tileColor) return Engine::Instantiate(prefab);
    }
    Debug::LogError("tile type ", tileType, " and color ", tileColor, " not found");
    return nullptr;
}

}  // namespace Gemvale::Core::Data
