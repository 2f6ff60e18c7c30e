#include "characters/CharactersCache.h"

#include "characters/Character.h"
#include "engine/objects/Scene.h"

// Before all who may ask for somebody while the scene is created.
REGISTER_CLASS(CharactersCache, .Order(-100))

CharactersCache* CharactersCache::Instance() {
    return instance;
}

void CharactersCache::OnCreate() {
    if (instance) {
        Engine::Destroy(this);
    } else {
        instance = this;
    }
}

Character* CharactersCache::Find(const AssetBundleAssetReference& characterDataRef, bool loadIfNotFound) {
    const Engine::SceneObject* object =
        instance ? instance->FindOrLoadCharacter(characterDataRef, loadIfNotFound) : nullptr;
    return object ? object->Get<Character>() : nullptr;
}

Engine::SceneObject* CharactersCache::FindOrLoadCharacter(const AssetBundleAssetReference& characterDataRef,
                                                          bool loadIfNotFound) {
    const auto* data = LoadReferenced<CharacterData>(characterDataRef);
    const auto cached = cachedCharacters.find(data);
    if (cached != cachedCharacters.end() && cached->second) return cached->second;
    return loadIfNotFound ? LoadCharacter(data) : nullptr;
}

Engine::SceneObject* CharactersCache::LoadCharacter(const CharacterData* characterData) {
    const Engine::SceneObject* source = characterData ? characterData->CharacterPrefab() : nullptr;
    if (!source) return nullptr;
    Engine::SceneObject* object = Engine::Instantiate(source);
    cachedCharacters[characterData] = object;
    return object;
}

void CharactersCache::UnloadCharacter(const AssetBundleAssetReference& characterDataRef) {
    auto entry = cachedCharacters.extract(LoadReferenced<CharacterData>(characterDataRef));
    if (entry) Engine::Destroy(entry.mapped());
}
