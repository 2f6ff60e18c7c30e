/*
 * Looks up level templates by chapter and id and makes copies of them for play. Chapters are
 * loaded when first asked for and kept in a map, so later requests need no loading.
 */
#include "board/level/LevelManager.h"

#include "core/PathUtils.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(LevelConfig)
REGISTER_CLASS(Levels)
REGISTER_CLASS(LevelManager)

const LevelConfig* Levels::GetLevelInfo(int index) const {
    // Searches by id, not by position in the list; with duplicate ids the first entry is taken.
    for (const LevelConfig& level : content) {
        if (level.id == index) return &level;
    }
    return nullptr;
}

Engine::SceneObject* LevelManager::LoadCurrentLevel() {
    return LoadLevel(currentChapter, currentLevel);
}

Engine::SceneObject* LevelManager::LoadLevel(int chapter, int index) {
    const Engine::SceneObject* prefab = GetPrefab(chapter, index);
    return prefab ? Engine::Instantiate(prefab) : nullptr;
}

void LevelManager::SetLevel(int chapter, int level) {
    currentChapter = chapter;
    currentLevel = level;
}

Engine::SceneObject* LevelManager::GetPrefab(int chapter, int index) {
    // The entry is made before loading, so a chapter for which nothing was found stays in the map
    // as null and isn't tried again. Chapter 3 is looked for as Levels_3.
    auto [known, isNew] = levels.try_emplace(chapter);
    if (isNew) {
        known->second =
            Engine::Load<Levels>(Utils::PathUtils::Combine(LevelsPath, SetLevelsName + std::to_string(chapter)));
    }
    const LevelConfig* level = known->second ? known->second->GetLevelInfo(index) : nullptr;
    return level ? static_cast<Engine::SceneObject*>(level->prefabLevel) : nullptr;
}

}  // namespace Gemvale::Core::Data
