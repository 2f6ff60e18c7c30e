#include "characters/CharacterData.h"

#include <algorithm>

#include "characters/skins/SkinData.h"
#include "engine/Game.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(AnimationIdentifier)
REGISTER_CLASS(CharacterIdleIdentifier)
REGISTER_CLASS(CharacterData)
REGISTER_CLASS(CharacterData::AnimationData, .As("CharacterData+AnimationData"))
REGISTER_CLASS(CharacterData::IdleData, .As("CharacterData+IdleData"))
REGISTER_CLASS(CharactersDB)
REGISTER_CLASS(CharactersDBController)

namespace {

Savegame::CharacterSaveInfo& SavedInfoOf(const CharacterData& character) {
    return Savegame::Current().GetCharacterSavedInfo(character.PersistentId());
}

const Engine::Game::Startup connect([] {
    LocalizationManager::registerNames = [] {
        const CharactersDB* cast = CharactersDBController::Instance()->CharacterDB();
        if (cast) cast->IterateCharacterData([](CharacterData*) { return true; });  // each does it when it is loaded
    };
});

template <class Entry, class Matches>
const Entry* FindEntry(const std::vector<Entry>& entries, Matches matches) {
    for (const Entry& entry : entries) {
        if (entry.identifier && matches(entry.identifier)) return &entry;
    }
    return nullptr;
}

}  // namespace

void CharacterData::OnEnable() {
    if (locReplacementTag.empty()) return;
    LocalizationManager::Instance()->AddReplacementVar(locReplacementTag, CharacterName());
}

Engine::SceneObject* CharacterData::CharacterPrefab() const {
    return LoadReferenced<Engine::SceneObject>(prefabRef);
}

std::string CharacterData::CharacterName() const {
    const std::string& customName = SavedInfoOf(*this).customName;
    return customName.empty() ? LocalizationManager::Instance()->GetText(friendlyId + "_name") : customName;
}

void CharacterData::SetCustomName(const std::string& customName) {
    SavedInfoOf(*this).customName = customName;
    Savegame::Current().Save();
    LocalizationManager::Instance()->AddReplacementVar(locReplacementTag, customName);
}

std::vector<SkinData*> CharacterData::GetAllSkinsData() const {
    std::vector<SkinData*> skins;
    for (const auto& reference : skinsDataRef) skins.push_back(LoadReferenced<SkinData>(reference));
    return skins;
}

SkinData* CharacterData::GetDefaultSkinData() const {
    return skinsDataRef.empty() ? nullptr : LoadReferenced<SkinData>(skinsDataRef.front());
}

SkinData* CharacterData::FindSkinData(const std::string& persistendId) const {
    if (persistendId.empty()) return GetDefaultSkinData();
    for (const auto& reference : skinsDataRef) {
        auto* skin = LoadReferenced<SkinData>(reference);
        if (skin && skin->PersistentId() == persistendId) return skin;
    }
    return GetDefaultSkinData();
}

SkinData* CharacterData::GetCurrentSkinData() const {
    return FindSkinData(SavedInfoOf(*this).currentSkin);
}

bool CharacterData::IsUnlocked(const SkinData& skinData) const {
    const std::vector<std::string>& unlocked = SavedInfoOf(*this).unlockedSkins;
    return std::ranges::find(unlocked, skinData.PersistentId()) != unlocked.end();
}

void CharacterData::SetCurrentSkinData(SkinData* skinData) {
    if (!skinData || GetCurrentSkinData() == skinData) return;
    const std::string& id = skinData->PersistentId();
    if (!FindSkinData(id)) return;
    Savegame::CharacterSaveInfo& saved = SavedInfoOf(*this);
    if (!IsUnlocked(*skinData)) saved.unlockedSkins.push_back(id);
    saved.currentSkin = id;
    Savegame::Current().Save();
    OnCurrentSkinChanged(skinData);
}

const CharacterData::AnimationData* CharacterData::GetAnimationData(const AnimationIdentifier* animationId) const {
    return FindEntry(animations, [&](const AnimationIdentifier* id) { return id == animationId; });
}

const CharacterData::AnimationData* CharacterData::GetAnimationData(const std::string& animationName) const {
    return FindEntry(animations, [&](const AnimationIdentifier* id) { return id->Name() == animationName; });
}

const CharacterData::IdleData* CharacterData::GetIdle(const CharacterIdleIdentifier* idleId) const {
    return FindEntry(idles, [&](const CharacterIdleIdentifier* id) { return id == idleId; });
}

void CharactersDB::IterateCharacterData(const std::function<bool(CharacterData*)>& func) const {
    for (const auto& reference : charactersReferences) {
        auto* character = LoadReferenced<CharacterData>(reference);
        if (character && !func(character)) return;
    }
}

CharacterData* CharactersDB::FindCharacterDataByPersistendId(const std::string& persistendId) const {
    CharacterData* found = nullptr;
    IterateCharacterData([&](CharacterData* character) {
        if (character->PersistentId() == persistendId) found = character;
        return !found;
    });
    return found;
}

CharactersDBController* CharactersDBController::Instance() {
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    auto* controller = blackboard->Host()->GetOrAdd<CharactersDBController>();
    blackboard->charactersDBController = controller;
    return controller;
}

CharactersDB* CharactersDBController::CharacterDB() const {
    return LoadReferenced<CharactersDB>(charactersDB);
}
