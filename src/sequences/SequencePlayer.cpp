/*
 * Drives a graph of story nodes by keeping the list of those that are open. Run may first replay
 * the earlier part instantly; then Open lists nodes and plays them, and their completions come
 * back to OnNodeCompleted. That opens the followers which no open node precedes, or ends the graph
 * when nothing is left. Replay finds the order for instant runs from simulated finishing times.
 * The stop counter ties a completion to the run that started it, so a late report after Stop is
 * ignored.
 */
#include "sequences/SequencePlayer.h"

#include <nlohmann/json.hpp>
#include <unordered_set>

#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/outside/Analytics.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(SequencePlayer)

namespace {

using Nodes = SequencePlayer::Nodes;

constexpr float SecondsUntilOverdue = 30;

bool Has(const Nodes& nodes, const SequenceBaseNode* node) {
    return std::ranges::find(nodes, node) != nodes.end();
}

Nodes NodesAt(const SequenceBaseGraph& graph, const std::vector<int>& indices) {
    Nodes nodes;
    for (const int index : indices) {
        // An index for which the graph gives no node is dropped, so the result can be shorter than
        // the list of indices.
        if (SequenceBaseNode* node = graph.NodeAt(index)) nodes.push_back(node);
    }
    return nodes;
}

// Works out in which order nodes would have finished if they had been played.
class Replay {
public:
    Replay(Nodes startingNodes, Nodes trimNodes) : starts(std::move(startingNodes)), trims(std::move(trimNodes)) {
        for (const Nodes* roots : {&starts, &trims}) {
            for (SequenceBaseNode* root : *roots) {
                // Trim nodes and all that lies behind them are awaited too, but they get no end
                // unless they are also starting nodes. That is what keeps the nodes behind them
                // out of the replay.
                awaited.insert(root);
                root->RecursivelyIterateOutputs([&](SequenceBaseNode* node) {
                    awaited.insert(node);
                    return true;
                });
            }
        }
    }

    // Goes over the pending nodes until a whole pass releases none. What remains then, such as a
    // node that also waits for a trim node, is left out of the order.
    Nodes Order() {
        Nodes pending = starts, order;
        for (auto next = pending.begin(); next != pending.end();) {
            SequenceBaseNode* node = *next;
            const std::optional<float> begin = BeginOf(node);
            if (!begin) {
                ++next;
                continue;
            }
            pending.erase(next);
            // The extra second makes a node end after its inputs even if its duration is 0, so
            // sorting by end keeps dependencies in order. Behind a start of duration 0, which ends
            // at 1, a follower of 3 seconds ends at 1 + 1 + 3 = 5 and one of 2 seconds at 4, so
            // the shorter one comes first.
            ends[node] = *begin + 1 + node->ImmediateDuration();
            order.push_back(node);
            node->IterateOutputs([&](SequenceBaseNode* after) {
                if (!ends.contains(after) && !Has(pending, after) && !Has(trims, after)) pending.push_back(after);
                return true;
            });
            // The new end may release nodes that were already passed over, and the changes to the
            // vector have made the old iterator invalid.
            next = pending.begin();
        }
        std::ranges::stable_sort(order, {}, [&](SequenceBaseNode* node) { return ends[node]; });
        return order;
    }

private:
    // None while it still waits for an input.
    std::optional<float> BeginOf(SequenceBaseNode* node) const {
        std::optional<float> begin = 0;
        // The latest end among the finished inputs wins. An awaited input without an end stops the
        // search with no result, except for a starting node, which doesn't wait.
        node->IterateInputs([&](SequenceBaseNode* input) {
            if (const auto end = ends.find(input); end != ends.end()) {
                begin = std::max(*begin, end->second);
            } else if (awaited.contains(input) && !Has(starts, node)) {
                begin.reset();
            }
            return begin.has_value();
        });
        return begin;
    }

    Nodes starts, trims;
    // Only these hold a node back: an input from a branch that wasn't chosen, or from before the replay, never comes.
    std::unordered_set<SequenceBaseNode*> awaited;
    std::unordered_map<SequenceBaseNode*, float> ends;
};

}  // namespace

SequencePlayer* SequencePlayer::FindSequencePlayer(Tags tag) {
    const Engine::SceneObject* object = Engine::FindByTag(tag == Tags::DaySeqPlayer ? "DaySeqPlayer" : "AnimSeqPlayer");
    return object ? object->Get<SequencePlayer>() : nullptr;
}

SequencePlayer::Nodes SequencePlayer::GetStartNodes(const SequenceBaseGraph* graph) {
    Nodes nodes = graph->NodesOf();
    std::erase_if(nodes, [](const SequenceBaseNode* node) { return !node->Inputs().empty(); });
    return nodes;
}

void SequencePlayer::Run(SequenceBaseGraph* graph, const Indices& nodesToStart) {
    currentGraph = graph;
    graph->SetPlayer(this);
    // The nodes to start serve as trim nodes here, so they are not replayed but played normally
    // below.
    if (nodesToStart) RunInstanlyUpTo(graph, nodesToStart);
    const Nodes nodes = nodesToStart ? NodesAt(*graph, *nodesToStart) : GetStartNodes(graph);
    if (nodes.empty()) {
        CompleteGraph();
        return;
    }
    OnSequenceGraphStarted(this);
    Open(nodes, nullptr);
}

void SequencePlayer::Stop() {
    // Completions that were handed out earlier hold the old count and no longer match.
    stops++;
    openNodes.clear();
    enqueuedActions.clear();
    if (SequenceBaseGraph* graph = std::exchange(currentGraph, nullptr)) graph->SetPlayer(nullptr);
}

void SequencePlayer::OnNodeCompleted(SequenceBaseNode* node) {
    if (const auto open = std::ranges::find(openNodes, Engine::Ref(node)); open != openNodes.end()) {
        openNodes.erase(open);
    }
    OnNodePlayed(node, false);
    Nodes next;
    node->IterateOutputs([&](SequenceBaseNode* after) {
        if (!HasOpenAncestor(after)) next.push_back(after);
        return true;
    });
    // Decided before Open, because a follower may complete inside its Play. If A leads to B and B
    // ends at once, the nested call for B completes the graph, and the outer call for A must not
    // do so again.
    const bool isLast = next.empty() && openNodes.empty();
    // Called even without followers, so that listeners learn which node has gone.
    Open(next, node);
    // The graph is gone if a listener called Stop during the notification.
    if (!isLast || !currentGraph) return;
    // The list is emptied first, so an action that enqueues another doesn't change the list being
    // walked.
    for (const Engine::Action& action : std::exchange(enqueuedActions, {})) action();
    CompleteGraph();
}

void SequencePlayer::EnqueueEvent(const std::string& eventName, const Engine::Json& parameters) {
    EnqueueAction([eventName, parameters] { Analytics::LogEvent(eventName, parameters); });
}

// A node may complete inside its Play, and the whole graph with it.
void SequencePlayer::Open(const Nodes& nodes, SequenceBaseNode* removedNode) {
    const int stopsBefore = stops;
    // All of them are listed before the first one plays. Otherwise a node that completes at once
    // would see no open siblings, and could open a shared follower too early or end the graph.
    openNodes.insert(openNodes.end(), nodes.begin(), nodes.end());
    NotifyOpenNodesChanges(removedNode);
    for (SequenceBaseNode* node : nodes) {
        if (stops != stopsBefore) return;
        const auto onComplete = [this, node, stopsBefore] {
            if (stops == stopsBefore) OnNodeCompleted(node);
        };
        node->Play({this, onComplete});
    }
}

void SequencePlayer::NotifyOpenNodesChanges(SequenceBaseNode* removedNode) {
    if (Engine::IsDebugBuild()) {
        Log(DescribeOpenNodes(), "green");
        // Each change of the open nodes starts the wait again.
        overdueAt = Engine::Time::Now() + SecondsUntilOverdue;
    }
    OnOpenNodesModified(this, removedNode);
    OpenNodesModified();
}

bool SequencePlayer::IsOpen(SequenceBaseNode* node) const {
    return std::ranges::find(openNodes, Engine::Ref(node)) != openNodes.end();
}

bool SequencePlayer::HasOpenAncestor(SequenceBaseNode* node) const {
    if (openNodes.empty()) return false;
    bool found = false;
    // Makes a node with several inputs wait for all running branches: if B and C both lead to D
    // and B ends first, the open C holds D back until it ends too.
    node->RecursivelyIterateInputs([&](SequenceBaseNode* before) {
        found = IsOpen(before);
        return !found;
    });
    return found;
}

void SequencePlayer::CompleteGraph() {
    // Cleared before the event, so that a listener can already call Run for the next graph.
    SequenceBaseGraph* graph = std::exchange(currentGraph, nullptr);
    OnSequenceGraphCompleted(this, graph);
    if (currentGraph != graph) graph->SetPlayer(nullptr);  // unless a listener has begun it anew
}

void SequencePlayer::RunInstanlyUpTo(SequenceBaseGraph* graph, const Indices& limitNodesIdxs) {
    RunInstanlyUpTo(graph, std::nullopt, limitNodesIdxs ? NodesAt(*graph, *limitNodesIdxs) : Nodes());
}

void SequencePlayer::RunInstanlyUpTo(SequenceBaseGraph* graph, const std::optional<Nodes>& startingNodes,
                                     const Nodes& trimNodes) {
    Nodes starts = startingNodes ? *startingNodes : GetStartNodes(graph);
    // Only starting nodes found here are filtered; those that the caller names are kept even if
    // they are trim nodes too.
    if (!startingNodes) std::erase_if(starts, [&](SequenceBaseNode* node) { return Has(trimNodes, node); });
    for (SequenceBaseNode* node : Replay(std::move(starts), trimNodes).Order()) {
        if (!openNodes.empty()) {
            node->skip = true;
            continue;
        }
        node->PlayInstantly();
        OnNodePlayed(node, true);
    }
}

std::string SequencePlayer::DescribeOpenNodes() const {
    std::string text = currentGraph ? currentGraph->Name() + ":" : "idle";
    for (const SequenceBaseNode* node : openNodes) text += " " + node->ToText();
    return text;
}

Engine::Vector2 SequencePlayer::GetOpenNodePosition() const {
    Engine::Vector2 sum(0);
    for (const SequenceBaseNode* node : openNodes) sum += node->Position() + Engine::Vector2(104, 80);
    // Dividing by at least 1 gives the zero vector when nothing is open. Nodes at (0, 0) and (200,
    // 0) give (408, 160) / 2 = (204, 80).
    return sum / std::max(float(openNodes.size()), 1.0f);
}

std::string SequencePlayer::AnalyticsContext() const {
    if (!currentGraph) return {};
    return Engine::Format("{0:d3}_{1}", Savegame::Current().currentChapter, currentGraph->Name());
}

void SequencePlayer::Log(std::string_view message, std::string_view color) const {
    if (verboseMode) Engine::Log::Info(Engine::Format("[{0}]<color={1}>{2}</color>", Name(), color, message));
}

// A day waits for the player as long as it takes; a cut-scene that does may wait for something that never comes.
void SequencePlayer::OnUpdate() {
    if (!overdueAt || Engine::Time::Now() < *overdueAt) return;
    // One unchanged state is reported at most once; the next change sets the time again.
    overdueAt.reset();
    if (dynamic_cast<SequenceGraph*>(CurrentGraph())) Log("Still open in " + DescribeOpenNodes(), "red");
}
