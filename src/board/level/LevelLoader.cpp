/*
 * Gets a level from text if it can, and otherwise from the LevelManager's current level. The text
 * comes from the asset, or from the file at levelPath when the asset is missing or empty.
 */
#include "board/level/LevelLoader.h"

#include "board/level/LevelManager.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(LevelLoader)

Engine::SceneObject* LevelLoader::LoadLevel() {
    std::string text = levelAsset ? levelAsset->text : std::string();
    if (text.empty() && !levelPath.empty()) {
        text = Engine::Files::ReadText(levelPath).value_or("");
        if (text.empty()) Engine::Log::Error("[LevelLoader] There is no level in the file " + levelPath);
    }
    // BuildLevel may not have been set, and it may fail to read the text; both cases lead to the
    // LevelManager below.
    Engine::SceneObject* level = BuildLevel && !text.empty() ? BuildLevel(text, nullptr) : nullptr;
    return level ? level : LevelManager::Instance()->LoadCurrentLevel();
}

}  // namespace Gemvale::Core::Data
