#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/objects/Component.h"

namespace Engine {

// What an object can be doing, and what leads from one state to the next. Authored as text, see assets/README.md.
struct MachineTransition {
    std::string from;  // "*" for any state but the target
    std::string to;
    std::vector<std::string> when;  // names of triggers and switches that must be on; "!Name" must be off
    float after = -1;               // also waits until the clip has played so many times; 1 is its end
    float fade = 0;                 // seconds

    BOOST_DESCRIBE_CLASS(MachineTransition, (), (from, to, when, after, fade), (), ())
};

struct MachineState {
    Ref<Clip> clip;
    float speed = 1;
    std::string next;  // where it goes when the clip has ended

    BOOST_DESCRIBE_CLASS(MachineState, (), (clip, speed, next), (), ())
};

struct MachineLayer {
    std::string name;
    std::string start;  // the first state without it
    float weight = 1;
    OrderedMap<std::string, MachineState> states;
    std::vector<MachineTransition> transitions;

    BOOST_DESCRIBE_CLASS(MachineLayer, (), (name, start, weight, states, transitions), (), ())
};

class StateGraph : public Asset {
public:
    std::vector<MachineLayer> layers;
    OrderedMap<std::string, bool> switches;  // that are on from the beginning

    // Whether a transition asks for this trigger or switch.
    bool Knows(std::string_view parameter) const;

    void OnEnable() override;

    BOOST_DESCRIBE_CLASS(StateGraph, (Asset), (layers, switches), (), ())
};

// Moves an object through the states of a graph and plays their clips on it. Disabling pauses it; an object that is
// activated again starts afresh.
class StateMachine : public Component {
public:
    StateMachine();
    ~StateMachine() override;

    // Stays set until a transition uses it. Names that the graph doesn't know are ignored.
    void SetTrigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    void SetLayerWeight(int layer, float weight);
    int LayerIndex(std::string_view name) const;  // -1 when unknown

    const std::string& CurrentState(int layer = 0) const;  // empty without a graph
    float CurrentLength(int layer = 0) const;              // of its clip at the state's speed, in seconds
    float CurrentNormalizedTime(int layer = 0) const;      // grows on in looping clips
    // Goes there at once.
    void Play(std::string_view state, int layer = 0);

    StateGraph* Graph() const { return graph; }
    void SetGraph(StateGraph* value);
    // Back to the first states, with all triggers and switches as authored; looks for its children again.
    void Rebind();

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

    // One frame of all machines, after the tweens.
    static void StepAll();

private:
    struct Run;
    Run& Now() const;
    void Step(float delta);

    Ref<StateGraph> graph;
    mutable std::shared_ptr<Run> run;  // none until something asks for it

    BOOST_DESCRIBE_CLASS(StateMachine, (Component), (Graph, SetGraph), (), (graph))
};

}  // namespace Engine
