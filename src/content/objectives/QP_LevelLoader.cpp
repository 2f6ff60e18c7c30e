/*
 * Finds the text file of the next level through the blackboard's path and builds the level's
 * objects from it.
 */
#include "content/objectives/QP_LevelLoader.h"

#include "engine/content/Resources.h"
#include "engine/register/Register.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(QP_LevelLoader)

Engine::SceneObject* QP_LevelLoader::GetCurrentLevel() {
    const auto* file = Engine::Load<Engine::TextAsset>(PellwynBlackboard::Instance()->PathForNextLevel());
    // With no file at that path the caller gets null instead of a level.
    if (!file) return nullptr;
    return Gemvale::Serialization::LevelGameObjectSerializer::DeserializeLevelDataToGameObjectFromStringText(
        file->text);
}
