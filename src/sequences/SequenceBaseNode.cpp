/*
 * Plays a single story node and walks the connections between nodes. Play() wraps the caller's
 * callback and hands it to PlayImp(), while a node marked to be skipped takes the instant path and
 * completes at once. The walks rest on IteratePorts(), which passes direct neighbours to a
 * condition until it returns false.
 */
#include "sequences/SequenceBaseNode.h"

#include <deque>
#include <unordered_set>

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "sequences/SequenceBaseGraph.h"

REGISTER_CLASS(SequenceBaseNode)

namespace {

bool VisitAll(const Engine::Node::Nodes& nodes, const SequenceBaseNode::Condition& continueCond) {
    return std::ranges::all_of(nodes, [&](Engine::Node* node) {
        auto* step = dynamic_cast<SequenceBaseNode*>(node);
        // Nodes of other kinds are passed over without stopping the visit.
        return !step || continueCond(step);
    });
}

}  // namespace

SequencePlayer* SequenceBaseNode::Player() const {
    const auto* graph = dynamic_cast<SequenceBaseGraph*>(Graph());
    return graph ? graph->Player() : nullptr;
}

void SequenceBaseNode::Play(Engine::Action onComplete) {
    if (skip) {
        PlayInstantly();
        // Cleared before the callback, so the skip holds for one play even if the callback plays
        // this node again.
        skip = false;
        onComplete();
        return;
    }
    Log("Node starts playing", "green");
    // Copies of this callback share one flag, so a second call does nothing and the story can't
    // advance twice from one play.
    const auto completeOnce = [this, onComplete, isOver = std::make_shared<bool>()] {
        if (std::exchange(*isOver, true)) return;
        Log("Node completed", "orange");
        onComplete();
    };
    PlayImp({this, completeOnce});
}

void SequenceBaseNode::PlayInstantly() {
    Log("Node playing instanly", "green");
    PlayInstantlyImp();
}

void SequenceBaseNode::IteratePorts(bool inputs, const Condition& continueCond) {
    if (inputs) {
        VisitAll(Inputs(), continueCond);
        return;
    }
    for (const std::string_view port : OutputPorts()) {
        // A false from the condition ends the remaining ports too, not just this one.
        if (!VisitAll(Outputs(port), continueCond)) return;
    }
}

SequenceBaseNode* SequenceBaseNode::FirstOutput(std::string_view port) const {
    const Nodes& outputs = Outputs(port);
    return outputs.empty() ? nullptr : dynamic_cast<SequenceBaseNode*>(outputs.front().Readable());
}

void SequenceBaseNode::RecursivelyIteratePorts(bool inputs, bool bfsSearch, const Condition& continueCond,
                                               const Condition& trimCond) {
    std::deque<SequenceBaseNode*> ahead{this};
    std::unordered_set<SequenceBaseNode*> met{this};
    while (!ahead.empty()) {
        // Taking from the front goes breadth first, from the back depth first.
        const auto next = bfsSearch ? ahead.begin() : ahead.end() - 1;
        SequenceBaseNode* node = *next;
        ahead.erase(next);
        // The start node is not put to the condition. A false here ends the whole walk.
        if (node != this && continueCond && !continueCond(node)) return;
        node->IteratePorts(inputs, [&](SequenceBaseNode* neighbour) {
            // Marked as met when first seen, so loops end. A trimmed node is neither visited nor
            // walked through.
            if (met.insert(neighbour).second && !(trimCond && trimCond(neighbour))) ahead.push_back(neighbour);
            return true;
        });
    }
}

void SequenceBaseNode::Log(std::string_view message, std::string_view color) const {
    if (!verbose) return;
    const auto& nodes = Graph()->Nodes();
    const auto index = std::ranges::find(nodes, this, &std::unique_ptr<Node>::get) - nodes.begin();
    Engine::Log::Info(Engine::Format("[VELTA]<color={2}>[{5}-{0}-{4}] - </color><color={3}>{1}</color>",
                                     Class().shortName, message, dynamic_cast<DayGraph*>(Graph()) ? "blue" : "yellow",
                                     color, index, Graph()->Name()));
}
