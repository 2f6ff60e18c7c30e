#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "sequences/SequenceBaseGraph.h"

// Plays one graph at a time. A node is open from its start to its completion; then the nodes behind it open, each as
// soon as nothing before it is open any more. The graph has completed when no node is open.
class SequencePlayer : public Engine::Component {
public:
    using Nodes = std::vector<SequenceBaseNode*>;
    using Indices = std::optional<std::vector<int>>;  // places in a graph's list of nodes

    // Of the map's two players: the day's, and the cut-scenes'.
    enum class Tags { DaySeqPlayer, AnimSeqPlayer };
    static SequencePlayer* FindSequencePlayer(Tags tag);

    Engine::Event<SequencePlayer*> OnSequenceGraphStarted;
    // With the node that has completed; none when a graph starts.
    Engine::Event<SequencePlayer*, SequenceBaseNode*> OnOpenNodesModified;
    // The player is idle by then, and can be given its next graph.
    Engine::Event<SequencePlayer*, SequenceBaseGraph*> OnSequenceGraphCompleted;

    // Starts a graph on an idle player: from its beginning, or at the given nodes after an instant replay of all that
    // lies before them. An empty list replays the whole graph.
    virtual void Run(SequenceBaseGraph* graph, const Indices& nodesToStart = std::nullopt);
    // Gives the graph up where it stands, without an event: what its open nodes still report is not heard.
    void Stop();
    void OnNodeCompleted(SequenceBaseNode* node);
    // For when the graph has completed.
    void EnqueueAction(Engine::Action action) { enqueuedActions.push_back(std::move(action)); }
    // Tells the analytics then, and so only once of a cut-scene that was broken off and played again.
    void EnqueueEvent(const std::string& eventName, const Engine::Json& parameters);

    // Applies what lasts of all nodes from the starting ones (without them: from the graph's beginning) up to, and not
    // through, the trim nodes. While nodes are open it only marks them, and each ends at once when its turn comes.
    void RunInstanlyUpTo(SequenceBaseGraph* graph, const Indices& limitNodesIdxs);
    void RunInstanlyUpTo(SequenceBaseGraph* graph, const std::optional<Nodes>& startingNodes, const Nodes& trimNodes);

    static Nodes GetStartNodes(const SequenceBaseGraph* graph);
    // None while idle.
    SequenceBaseGraph* CurrentGraph() const { return currentGraph; }
    // In the order in which they were opened.
    Nodes OpenNodes() const { return {openNodes.begin(), openNodes.end()}; }
    // "Monday: Yard_Sign (TaskNode)"
    std::string DescribeOpenNodes() const;
    Engine::Vector2 GetOpenNodePosition() const;
    // "001_Tuesday"; empty while idle.
    std::string AnalyticsContext() const;
    // What the analytics call something that happens in this graph: "001_Tuesday_Morning".
    std::string SceneId(const std::string& name) const { return AnalyticsContext() + "_" + name; }

    void Log(std::string_view message, std::string_view color) const;

    void OnUpdate() override;

protected:
    virtual void OnNodePlayed(SequenceBaseNode* /*node*/, bool /*instanly*/) {}
    virtual void OpenNodesModified() {}

private:
    void Open(const Nodes& nodes, SequenceBaseNode* removedNode);
    void NotifyOpenNodesChanges(SequenceBaseNode* removedNode);
    bool IsOpen(SequenceBaseNode* node) const;
    bool HasOpenAncestor(SequenceBaseNode* node) const;
    void CompleteGraph();

    Engine::Ref<SequenceBaseGraph> currentGraph;
    std::vector<Engine::Ref<SequenceBaseNode>> openNodes;
    std::vector<Engine::Action> enqueuedActions;
    int stops = 0;                   // tells the nodes of a graph that was given up from those of the next
    std::optional<float> overdueAt;  // when a cut-scene whose open nodes stay the same is reported
    bool verboseMode = true;

    BOOST_DESCRIBE_CLASS(SequencePlayer, (Engine::Component), (), (), (verboseMode))
};
