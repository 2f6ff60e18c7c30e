#pragma once

#include <map>

#include "engine/objects/Component.h"
#include "services/bundles/BundleAssets.h"

class Character;
class CharacterData;

// Sees to it that everybody is in the scene once at most: makes them when they are first asked for.
class CharactersCache : public Engine::Component {
public:
    static CharactersCache* Instance();
    // The character of the scene's cache; none without a cache, too.
    static Character* Find(const AssetBundleAssetReference& characterDataRef, bool loadIfNotFound = true);

    Engine::SceneObject* FindOrLoadCharacter(const AssetBundleAssetReference& characterDataRef, bool loadIfNotFound);
    // None for somebody without a template.
    Engine::SceneObject* LoadCharacter(const CharacterData* characterData);
    void UnloadCharacter(const AssetBundleAssetReference& characterDataRef);

    void OnCreate() override;

private:
    static inline Engine::Ref<CharactersCache> instance;

    std::map<Engine::Ref<CharacterData>, Engine::Ref<Engine::SceneObject>> cachedCharacters;

    BOOST_DESCRIBE_CLASS(CharactersCache, (Engine::Component), (), (), ())
};
