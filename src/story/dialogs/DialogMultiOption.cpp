/*
 * Asks the player a question and sends the story down one of two branches. PlayImp fills the map's
 * panel with localized texts and faces, and gives each answer a callback that records its number,
 * reports it and completes the node. IteratePorts then goes by the recorded number.
 */
#include "story/dialogs/DialogMultiOption.h"

#include <nlohmann/json.hpp>

#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "sequences/SequencePlayer.h"
#include "services/state/LocalizationManager.h"
#include "story/dialogs/DialogSelectOptionsPopup.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(DialogMultiOption)

namespace {

constexpr std::string_view Ports[] = {"output", "output2"};

DialogSelectOptionsPopup* FindPanel() {
    const MapFSM* map = MapFSM::Instance();
    return map && map->dialogOptionsUI ? map->dialogOptionsUI->Get<DialogSelectOptionsPopup>() : nullptr;
}

}  // namespace

std::span<const std::string_view> DialogMultiOption::OutputPorts() const {
    return Ports;
}

void DialogMultiOption::IteratePorts(bool inputs, const Condition& continueCond) {
    // A negative selection means that nothing was asked yet, and the base class walks the ports.
    // Otherwise 0 leads to "output" and any other number to "output2".
    if (inputs || selection < 0) return SequenceBaseNode::IteratePorts(inputs, continueCond);
    if (SequenceBaseNode* branch = FirstOutput(Ports[selection == 0 ? 0 : 1])) continueCond(branch);
}

void DialogMultiOption::PlayImp(Engine::Action onComplete) {
    selection = 1;  // until it is answered, a search ahead takes one branch and not both
    DialogSelectOptionsPopup* panel = FindPanel();
    if (!panel) {
        // The provisional selection of 1 stays in force here, so the branch at "output2" is the
        // one offered.
        Engine::Log::Error("There is no panel for the question " + question);
        return onComplete();
    }
    const LocalizationManager* texts = LocalizationManager::Instance();
    const auto answer = [&](int number, const std::string& key, const AssetBundleAssetReference& face) {
        // The number is recorded before onComplete, because going on depends on it. This callback
        // outlives PlayImp and so copies what it needs.
        const Engine::Action onChosen(this, [this, number, onComplete] {
            OnAnswered(number);
            onComplete();
        });
        return DialogSelectOptionsPopup::Answer{texts->GetText(key), LoadReferenced<ExpressionIdentifier>(face),
                                                onChosen};
    };
    const Character* asker = CharactersCache::Find(speaker0Ref);
    panel->Show(asker, CharactersCache::Find(speaker1Ref), texts->GetText(question),
                answer(0, answerOptionA, expresionAsnwerOptionARef),
                answer(1, answerOptionB, expresionAsnwerOptionBRef));
}

void DialogMultiOption::OnAnswered(int answer) {
    selection = answer;
    SequencePlayer* player = Player();
    // Without a player only the event is dropped; the choice is already stored.
    if (!player) return;
    player->EnqueueEvent("dialogueChoice", {{"sceneID", player->SceneId(question)}, {"dialogueOption", answer}});
}
