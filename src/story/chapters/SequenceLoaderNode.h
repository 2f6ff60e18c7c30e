#pragma once

#include "core/LockCounter.h"
#include "sequences/SequenceBaseGraph.h"

// A day's node that plays a cut-scene. Nothing is saved meanwhile, so a game that is ended in the middle of one begins
// again with its first line.
class SequenceLoaderNode : public SequenceBaseNode {
public:
    Engine::Ref<SequenceGraph> sequenceGraph;
    bool showsMapMainUI = false;  // the player keeps the map's buttons

    bool Validate() override;

private:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;
    void SimulateImp() override;
    void OnCutSceneCompleted(SequencePlayer* player, SequenceBaseGraph* graph);

    Engine::Action onComplete;
    Match3Engine::LockHold saveHold;  // the map can be left in the middle of a cut-scene

    BOOST_DESCRIBE_CLASS(SequenceLoaderNode, (SequenceBaseNode), (sequenceGraph, showsMapMainUI), (), ())
};
