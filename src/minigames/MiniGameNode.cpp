/*
 * Loads the mini-game behind prefabReference and hands it to the map's panel together with its
 * intro and outro. The panel's callback reports the result and then completes the node.
 */
#include "minigames/MiniGameNode.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "minigames/MiniGameActivity.h"
#include "minigames/MiniGamesUI.h"
#include "sequences/SequencePlayer.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(MiniGameNode)

void MiniGameNode::PlayImp(Engine::Action onComplete) {
    const auto* prefab = LoadReferenced<Engine::SceneObject>(prefabReference);
    const auto* game = prefab ? prefab->Get<MiniGameActivity>() : nullptr;
    // Both graphs are needed: play begins when the intro completes, and a won game leaves when the
    // outro does. Without one the story would wait here for good, so the node completes at once.
    if (!game || !minigameIntro || !minigameOutro) return onComplete();

    const auto onDone = [this, name = prefab->Name(), onComplete](bool skipped) {
        Report(name, skipped);
        onComplete();
    };
    MapFSM::Instance()->minigamesUI->Get<MiniGamesUI>()->Show(game, minigameIntro, minigameOutro, {this, onDone});
}

void MiniGameNode::Report(const std::string& game, bool skipped) const {
    SequencePlayer* player = Player();
    if (!player) return;
    player->EnqueueEvent("minigameCompleted",
                         {{"sceneID", player->SceneId(game)}, {"sceneSkip", skipped ? "Skip" : "No Skip"}});
}
