/*
 * Gives a graph of story nodes its current player, access by position and a check of all its
 * nodes.
 */
#include "sequences/SequenceBaseGraph.h"

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "sequences/SequencePlayer.h"

REGISTER_CLASS(SequenceBaseGraph)
REGISTER_CLASS(DayGraph)
REGISTER_CLASS(SequenceGraph)

SequencePlayer* SequenceBaseGraph::Player() const {
    return player;
}

void SequenceBaseGraph::SetPlayer(SequencePlayer* value) {
    player = value;
}

SequenceBaseNode* SequenceBaseGraph::NodeAt(int index) const {
    if (index < 0 || index >= std::ssize(Nodes())) return nullptr;
    // Also null when the node there is of another kind, so a valid index alone doesn't promise a
    // result.
    return dynamic_cast<SequenceBaseNode*>(Nodes()[index].get());
}

bool SequenceBaseGraph::Validate() {
    bool isValid = true;
    // Goes on after a failure, so one run reports all the bad nodes.
    for (SequenceBaseNode* node : NodesOf()) {
        if (node->Validate()) continue;
        Engine::Log::Error(
            Engine::Format("Error validating node {0} - {1} in graph {2}", node->Name(), node->NodeGuid(), Name()));
        isValid = false;
    }
    return isValid;
}
