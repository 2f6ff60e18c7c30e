#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/content/NodeGraph.h"
#include "engine/objects/Callback.h"

class SequencePlayer;

// What the story's tool asks of everything that it has written.
class IValidatable {
public:
    virtual bool Validate() = 0;

protected:
    ~IValidatable() = default;
};

// One step of the story: a line, a walk, a task that waits to be paid.
//
// A kind of node overrides PlayImp, and PlayInstantlyImp if it leaves something behind. Whatever it waits for should be
// owned by the node (Engine::Action(this, ...), event.Add(this, ...)): nodes end with their scene.
class SequenceBaseNode : public Engine::Node, public IValidatable {
public:
    // Is given a neighbour; what its answer means, each search says.
    using Condition = std::function<bool(SequenceBaseNode*)>;

    // The next Play ends at once, with the node's lasting effect.
    bool skip = false;

    const std::string& NodeGuid() const { return nodeGuid; }
    // Who plays this node's graph now, or none.
    SequencePlayer* Player() const;

    // Calls back once when the node has finished, possibly before it returns.
    void Play(Engine::Action onComplete);
    void PlayInstantly();
    void Simulate() { SimulateImp(); }
    // How many seconds it is expected to play; orders a replay.
    virtual float ImmediateDuration() { return 0; }
    bool Validate() override { return !nodeGuid.empty(); }

    // The direct neighbours, until the condition says false.
    void IterateInputs(const Condition& continueCond) { IteratePorts(true, continueCond); }
    void IterateOutputs(const Condition& continueCond) { IteratePorts(false, continueCond); }
    // All nodes before or behind this one, each once, until the first condition says false. The search doesn't enter
    // those for which the second says true.
    void RecursivelyIterateInputs(const Condition& continueCond, const Condition& trimCond = {},
                                  bool bfsSearch = true) {
        RecursivelyIteratePorts(true, bfsSearch, continueCond, trimCond);
    }
    void RecursivelyIterateOutputs(const Condition& continueCond, const Condition& trimCond = {},
                                   bool bfsSearch = true) {
        RecursivelyIteratePorts(false, bfsSearch, continueCond, trimCond);
    }
    void RecursivelyIteratePorts(bool inputs, bool bfsSearch, const Condition& continueCond, const Condition& trimCond);

    void Log(std::string_view message, std::string_view color) const;

protected:
    // Further calls of the completion do nothing, nor does one that comes when the node is gone.
    virtual void PlayImp(Engine::Action onComplete) = 0;
    // Leaves the world as playing would, without waiting or showing anything.
    virtual void PlayInstantlyImp() {}
    // Only what outlives the day.
    virtual void SimulateImp() {}
    // A node that branches passes only the chosen output; it names its ports in OutputPorts.
    virtual void IteratePorts(bool inputs, const Condition& continueCond);
    // Where this port's first connection leads, or none.
    SequenceBaseNode* FirstOutput(std::string_view port) const;

private:
    std::string nodeGuid;  // stands in save games
    bool verbose = false;

    BOOST_DESCRIBE_CLASS(SequenceBaseNode, (Engine::Node), (), (), (nodeGuid, verbose))
};
