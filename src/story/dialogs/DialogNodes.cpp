/*
 * Plays conversations as chains of nodes. A DialogSetup fills the dialog screen with speakers and
 * faces. Each line then makes its speaker talk, waits for its target, shows its phrase and, when
 * that ends, looks ahead in the graph for the next line of the same setup. If there is one and
 * nothing was skipped, the screen stays; otherwise the conversation is reported and the screen is
 * hidden before the node completes.
 */
#include "story/dialogs/DialogNodes.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/dialogs/DialogManager.h"
#include "sequences/SequencePlayer.h"
#include "services/UniqueId.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(DialogSetup)
REGISTER_CLASS(DialogBaseNode)
REGISTER_CLASS(DialogSayLine)
REGISTER_CLASS(DialogSayLineTutorial)

namespace {

SequencePlayer::Nodes OutputsOf(SequenceBaseNode* node) {
    SequencePlayer::Nodes outputs;
    // Returning true keeps the iteration going, so that every output is collected and not just the
    // first.
    node->IterateOutputs([&outputs](SequenceBaseNode* output) {
        outputs.push_back(output);
        return true;
    });
    return outputs;
}

// Compares the characters' asset ids and not the slot numbers. Lines without a speaker never count
// as having the same one.
bool HaveSameSpeaker(const DialogSayLine& one, const DialogSayLine& other) {
    return one.SpeakerRef() && other.SpeakerRef() && one.SpeakerRef()->assetGUID == other.SpeakerRef()->assetGUID;
}

}  // namespace

const AssetBundleAssetReference* DialogSetup::GetSpeakerDataRef(int idx) const {
    // The default speakerIdx of -1 ends up here as well and gives null, like any index outside 0
    // to 3.
    const auto all = GetSpeakersDataRefs();
    return idx >= 0 && idx < std::ssize(all) ? all[idx] : nullptr;
}

std::array<const AssetBundleAssetReference*, 4> DialogSetup::GetSpeakersDataRefs() const {
    // The pointers lead into this node's own fields, so they are valid only as long as the setup
    // lives.
    const auto ifSet = [](const AssetBundleAssetReference& slot) { return slot.assetGUID.empty() ? nullptr : &slot; };
    return {ifSet(speaker0Ref), ifSet(speaker1Ref), ifSet(speaker2Ref), ifSet(speaker3Ref)};
}

Character* DialogSetup::Speaker(int idx) const {
    const AssetBundleAssetReference* data = GetSpeakerDataRef(idx);
    return data ? CharactersCache::Find(*data) : nullptr;
}

void DialogSetup::PlayImp(Engine::Action onComplete) {
    DialogManager* screen = DialogManager::Instance();
    if (!screen) return onComplete();

    // Looks only at direct outputs. If some other node stands between the setup and its first
    // line, firstLine stays null: no faces are chosen, and the speaker of slot 0 is passed as the
    // one who begins.
    const DialogSayLine* firstLine = nullptr;
    IterateOutputs([&firstLine](SequenceBaseNode* output) {
        firstLine = dynamic_cast<DialogSayLine*>(output);
        return !firstLine;
    });
    DialogManager::Speakers speakers{};
    DialogManager::Expressions expressions{};
    for (int slot = 0; slot < DialogManager::Slots; slot++) {
        speakers[slot] = Speaker(slot);
        if (firstLine) expressions[slot] = firstLine->Expression(slot);
    }
    screen->Setup(speakers, expressions, Speaker(firstLine ? firstLine->speakerIdx : 0), std::move(onComplete));
}

const AssetBundleAssetReference* DialogBaseNode::SpeakerRef() const {
    return dialogSetup ? dialogSetup->GetSpeakerDataRef(speakerIdx) : nullptr;
}

Character* DialogBaseNode::Speaker() const {
    return dialogSetup ? dialogSetup->Speaker(speakerIdx) : nullptr;
}

void DialogBaseNode::PlayImp(Engine::Action) {
    throw std::logic_error("Only the kinds of DialogBaseNode can be played");
}

// With the dialogId "intro" and lineIdx 3 the key is "intro_line_3". Without a setup, or with a
// negative index, it is empty.
std::string DialogSayLine::TextId() const {
    return dialogSetup && lineIdx >= 0 ? Engine::Format("{0}_line_{1}", dialogSetup->dialogId, lineIdx) : "";
}

const ExpressionIdentifier* DialogSayLine::Expression(int slot) const {
    // A line may list fewer faces than there are slots: with two entries, slots 2 and 3 give null.
    return slot < std::ssize(expressionsIdsRefs) ? LoadReferenced<ExpressionIdentifier>(expressionsIdsRefs[slot])
                                                 : nullptr;
}

DialogSayLine* DialogSayLine::FindNextLine(SequenceBaseNode* node, const DialogSetup* dialogSetup) {
    DialogSayLine* next = nullptr;
    // Nodes of other kinds are passed over. The walk is told to stop at a line of this setup, and
    // at any DialogSetup, since another conversation begins there.
    node->RecursivelyIterateOutputs([&](SequenceBaseNode* later) {
        auto* line = dynamic_cast<DialogSayLine*>(later);
        if (line && line->dialogSetup == dialogSetup) next = line;
        return !next && !dynamic_cast<DialogSetup*>(later);
    });
    return next;
}

void DialogSayLine::PlayImp(Engine::Action onComplete) {
    if (!dialogSetup) {
        // No screen was set up for it, so nobody could read it away.
        Engine::Log::Error(ToText() + " belongs to no conversation");
        return onComplete();
    }
    Character* speaker = Speaker();
    if (speaker) speaker->Talk(LoadReferenced<AnimationIdentifier>(animIdentifierRef));
    Engine::StartRoutine(PellwynBlackboard::Instance(), WaitUntilNodeIsAvailable(this, speaker, std::move(onComplete)));
}

// Runs on an object that outlives the map, so the line may be gone after any wait.
Engine::Routine DialogSayLine::WaitUntilNodeIsAvailable(Engine::Ref<DialogSayLine> line, Engine::Ref<Character> speaker,
                                                        Engine::Action onComplete) {
    // An empty target skips the loop, and the phrase is shown without waiting for a frame.
    while (!line->target.empty() && !UniqueIdManager::Find(line->target)) {
        co_await Engine::NextFrame();
        // A line that is gone, or has no player any more, ends the routine without calling
        // onComplete, so an abandoned sequence isn't continued.
        if (!line || !line->Player()) co_return;
    }
    line->Show(speaker, std::move(onComplete));
}

void DialogSayLine::Show(Engine::Ref<Character> speaker, Engine::Action onComplete) {
    DialogManager* screen = DialogManager::Instance();
    if (!screen) return onComplete();
    for (int slot = 0; dialogSetup && slot < DialogManager::Slots; slot++) {
        const ExpressionIdentifier* face = Expression(slot);
        if (face) screen->ChangeExpression(dialogSetup->Speaker(slot), face);
    }
    screen->ShowPhrase(
        LocalizationManager::Instance()->GetText(TextId()), UniqueIdManager::Find(target), speaker, skippable,
        {this, [this, speaker, onComplete](bool skipped) { OnPhraseEnded(skipped, speaker, onComplete); }});
    // Comes after ShowPhrase, so that a tutorial line places its balloon once the phrase has been
    // handed to the screen.
    OnDialogShown();
}

void DialogSayLine::OnPhraseEnded(bool skipped, Character* speaker, Engine::Action onComplete) {
    DialogSayLine* next = FindNextLine(this, dialogSetup);
    // True only if next exists, which is why next can be dereferenced below after testing it.
    // ShutUp gets false only when the same speaker says the next line.
    const bool goesOn = next && !skipped;
    if (skipped) SkipRest();
    // After a skip the next line is never said, and nobody else would end the gesturing.
    if (speaker) speaker->ShutUp(!goesOn || !HaveSameSpeaker(*this, *next));
    if (goesOn) return onComplete();
    ReportConversation(skipped);
    // Completion is left to Hide instead of being called here, so the sequence goes on by way of
    // the screen's departure.
    DialogManager::Instance()->Hide(std::move(onComplete));
}

void DialogSayLine::SkipRest() {
    SequencePlayer* player = Player();
    DialogSayLine* last = this;
    while (DialogSayLine* next = FindNextLine(last, dialogSetup)) last = next;
    if (player && last != this) player->RunInstanlyUpTo(player->CurrentGraph(), OutputsOf(this), OutputsOf(last));
}

void DialogSayLine::ReportConversation(bool skipped) const {
    SequencePlayer* player = Player();
    if (!player || !dialogSetup) return;
    player->EnqueueEvent("dialogScene", {{"sceneID", player->SceneId(dialogSetup->dialogId)},
                                         {"chapterPart", Savegame::Current().currentChapterPart},
                                         {"sceneSkip", skipped ? Engine::ToText(lineIdx) : "No Skip"}});
}

void DialogSayLineTutorial::OnDialogShown() {
    DialogManager::Instance()->SetTutorialPosition(tutorialBalloonPos, true);
}
