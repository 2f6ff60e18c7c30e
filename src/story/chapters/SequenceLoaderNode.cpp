/*
 * Lets one sequence play another inside it. The node hands its nested graph to the player tagged
 * for cut-scenes and completes only when that player reports an end. In between it keeps the save
 * lock, its completion callback and its subscription, and gives up all three afterwards.
 */
#include "story/chapters/SequenceLoaderNode.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"
#include "sequences/SequencePlayer.h"
#include "services/outside/Analytics.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(SequenceLoaderNode)

namespace {

SequencePlayer* CutScenePlayer() {
    return SequencePlayer::FindSequencePlayer(SequencePlayer::Tags::AnimSeqPlayer);
}

}  // namespace

bool SequenceLoaderNode::Validate() {
    return SequenceBaseNode::Validate() && sequenceGraph && sequenceGraph->Validate();
}

void SequenceLoaderNode::PlayImp(Engine::Action done) {
    SequencePlayer* player = CutScenePlayer();
    // Without a graph or a player the node completes at once, so that the surrounding sequence
    // doesn't stall.
    if (!sequenceGraph || !player) {
        done();
        return;
    }
    saveHold = Match3Engine::LockHold(Savegame::Current().saveLock);
    onComplete = std::move(done);
    // Subscribes before Run, so that a graph that ends within the call is noticed too.
    player->OnSequenceGraphCompleted.Add(this, &SequenceLoaderNode::OnCutSceneCompleted);
    player->Run(sequenceGraph);
}

void SequenceLoaderNode::OnCutSceneCompleted(SequencePlayer* player, SequenceBaseGraph*) {
    player->OnSequenceGraphCompleted.Remove(this, &SequenceLoaderNode::OnCutSceneCompleted);
    if (const SequencePlayer* day = Player()) {
        Analytics::LogEvent("sequenceCompleted", {{"sceneID", day->SceneId(sequenceGraph->Name())}});
    }
    Engine::Resources::ReleaseUnused();
    saveHold = {};
    // Empties the member before the call, so that whatever the callback starts finds no old
    // callback in it.
    std::exchange(onComplete, {})();
}

void SequenceLoaderNode::PlayInstantlyImp() {
    SequencePlayer* player = CutScenePlayer();
    if (sequenceGraph && player) player->Run(sequenceGraph, std::vector<int>());
}

void SequenceLoaderNode::SimulateImp() {
    if (!sequenceGraph) return;
    for (SequenceBaseNode* node : sequenceGraph->NodesOf()) node->Simulate();
}
