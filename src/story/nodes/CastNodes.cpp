/*
 * Carries out story steps about the cast: storing the two companions in the save game, posing a
 * character around the end-of-day popup, and naming the piglet. The sequence goes on when a step
 * calls onComplete, either directly or at the end of its popup's callbacks.
 */
#include "story/nodes/CastNodes.h"

#include "characters/Assured.h"
#include "characters/Character.h"
#include "characters/CharacterData.h"
#include "characters/CharactersCache.h"
#include "flow/dialogs/DialogSpeaker.h"
#include "services/state/PellwynBlackboard.h"
#include "story/popups/NamePiggyPopup.h"
#include "story/popups/UIEndOfDayPopup.h"

REGISTER_CLASS(GameSetCompanionNode)
REGISTER_CLASS(DayPhotoNode)
REGISTER_CLASS(NamePiggyNode)

namespace {

void FeedData(const AssetBundleAssetReference& companion, const AssetBundleAssetReference& expression,
              Savegame::GameCompanion& record) {
    // Without a character the face isn't looked up, and both ids are emptied, which clears an
    // earlier companion. A character without a face keeps its id beside an empty expression.
    const auto* character = LoadReferenced<CharacterData>(companion);
    const auto* face = character ? LoadReferenced<ExpressionIdentifier>(expression) : nullptr;
    record.characterPersistentId = character ? character->PersistentId() : "";
    record.expressionPersistentId = face ? face->PersistentId() : "";
}

}  // namespace

void GameSetCompanionNode::PlayImp(Engine::Action onComplete) {
    SetCompanions();
    onComplete();
}

// A player's save game already names them; only a developer jumps ahead of it.
void GameSetCompanionNode::SimulateImp() {
    if (PellwynBlackboard::Instance()->UsingFakeSaveGame()) SetCompanions();
}

void GameSetCompanionNode::SetCompanions() const {
    Savegame& savegame = Savegame::Current();
    FeedData(mainCompanion, mainCompanionExpression, savegame.storyProgressMainCompanion);
    FeedData(secondaryCompanion, secondaryCompanionExpression, savegame.storyProgressSecondaryCompanion);
}

void DayPhotoNode::PlayImp(Engine::Action onComplete) {
    Character* character = CharactersCache::Find(characterRef);
    // Without the character the popup is skipped too, but the sequence goes on.
    if (!character) return onComplete();
    const auto showPhoto = [character, onComplete] {
        character->Play("SelfieOut", {.crossFadeLength = 0}, false);
        UIEndOfDayPopup::Show(onComplete);
    };
    // The popup waits for this pose: showPhoto is handed over as its ending, and onComplete then
    // passes to the popup.
    character->Play("SelfieIn", {.crossFadeLength = 0.3f}, false, Assured(character, showPhoto));
}

void NamePiggyNode::PlayImp(Engine::Action onComplete) {
    const auto christen = [this, onComplete](const std::string& chosen) {
        if (auto* piglet = LoadReferenced<CharacterData>(characterRef)) piglet->SetCustomName(chosen);
        // Called even if the character couldn't be loaded, so the story doesn't stop at the name.
        onComplete();
    };
    NamePiggyPopup::Show({this, christen});
}
