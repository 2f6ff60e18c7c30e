#include "board/level/LevelLoader.h"

#include "board/level/LevelManager.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(LevelLoader)

Engine::SceneObject* LevelLoader::LoadLevel() {
    const Engine::TextAsset* file = levelAsset;
    if (!file || file->text.empty()) file = Engine::Load<Engine::TextAsset>(levelPath);
    Engine::SceneObject* level = file && BuildLevel ? BuildLevel(file->text, nullptr) : nullptr;
    return level ? level : LevelManager::Instance()->LoadCurrentLevel();
}

}  // namespace Gemvale::Core::Data
