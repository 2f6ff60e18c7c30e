#pragma once

#include <functional>
#include <string>
#include <vector>

#include "characters/animation/InLoopOutAnimation.h"
#include "engine/objects/Event.h"
#include "flow/dialogs/DialogSpeaker.h"
#include "services/state/PersistentDataObject.h"

class SkinData;

// Names a movement that several characters know, each in their own way: Walk, Clap.
class AnimationIdentifier : public Engine::Asset {
    BOOST_DESCRIBE_CLASS(AnimationIdentifier, (Engine::Asset), (), (), ())
};

// Names a way of doing nothing other than the usual one: Sitting.
class CharacterIdleIdentifier : public Engine::Asset {
    BOOST_DESCRIBE_CLASS(CharacterIdleIdentifier, (Engine::Asset), (), (), ())
};

// Who somebody of the story is: their figure, outfits and movements, and what the save game keeps of them.
class CharacterData : public PersistentDataObject {
public:
    // How this character does one of the named movements.
    struct AnimationData {
        Engine::Ref<AnimationIdentifier> identifier;
        InLoopOutAnimation animation;

        BOOST_DESCRIBE_CLASS(AnimationData, (), (identifier, animation), (), ())
    };

    // How this character does nothing in one of the named ways.
    struct IdleData {
        Engine::Ref<CharacterIdleIdentifier> identifier;
        IdleAnimations animation;

        BOOST_DESCRIBE_CLASS(IdleData, (), (identifier, animation), (), ())
    };

    Engine::Event<SkinData*> OnCurrentSkinChanged;

    Engine::Colour dialogsColor;
    std::string locReplacementTag;  // texts call them "[$TAG]"
    AssetBundleAssetReference prefabRef;
    std::vector<AssetBundleAssetReference> skinsDataRef;  // the usual one first
    std::vector<AnimationData> animations;
    IdleAnimations defaultIdle;
    std::vector<IdleData> idles;

    Engine::SceneObject* CharacterPrefab() const;

    // The one that the player gave them, else their own.
    std::string CharacterName() const;
    void SetCustomName(const std::string& customName);

    std::vector<SkinData*> GetAllSkinsData() const;
    SkinData* GetDefaultSkinData() const;
    SkinData* FindSkinData(const std::string& persistendId) const;  // the default one for an unknown id
    SkinData* GetCurrentSkinData() const;
    bool IsUnlocked(const SkinData& skinData) const;
    // Unlocks it and saves the game.
    void SetCurrentSkinData(SkinData* skinData);

    const AnimationData* GetAnimationData(const AnimationIdentifier* animationId) const;
    const AnimationData* GetAnimationData(const std::string& animationName) const;
    const IdleData* GetIdle(const CharacterIdleIdentifier* idleId) const;

    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(CharacterData, (PersistentDataObject),
                         (dialogsColor, locReplacementTag, prefabRef, skinsDataRef, animations, defaultIdle, idles), (),
                         ())
};

// The whole cast.
class CharactersDB : public Engine::Asset {
public:
    std::vector<AssetBundleAssetReference> charactersReferences;

    // Loads one after the other, until the function says false.
    void IterateCharacterData(const std::function<bool(CharacterData*)>& func) const;
    CharacterData* FindCharacterDataByPersistendId(const std::string& persistendId) const;

    BOOST_DESCRIBE_CLASS(CharactersDB, (Engine::Asset), (charactersReferences), (), ())
};

// Stands on the global state's object and knows where the cast is listed.
class CharactersDBController : public Engine::Component {
public:
    // Put there when it is first asked for: the global state knows nothing of the story.
    static CharactersDBController* Instance();

    AssetBundleAssetReference charactersDB{"Cast/CharactersDB"};

    CharactersDB* CharacterDB() const;

    BOOST_DESCRIBE_CLASS(CharactersDBController, (Engine::Component), (charactersDB), (), ())
};
