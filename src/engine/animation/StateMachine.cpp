/*
 * Runs state graphs on objects, layer by layer. What changes during play sits in a Run, which
 * Now() builds when something first asks for it and Rebind() throws away, so that the next call
 * starts from the graph as authored. Each frame StepAll() goes over the enabled machines, and
 * Step() takes each layer through the same order: change state if a transition holds, advance the
 * clips, pose the object, raise the clip's events. Used triggers are cleared only after the last
 * layer. What starts after that step is posed by OnLateUpdate().
 */
#include "engine/animation/StateMachine.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/animation/ClipBinding.h"
#include "engine/system/Log.h"

namespace Engine {

REGISTER_CLASS(MachineTransition)
REGISTER_CLASS(MachineState)
REGISTER_CLASS(MachineLayer)
REGISTER_CLASS(StateGraph)
REGISTER_CLASS(StateMachine)

namespace {

// Enabled machines only: OnEnable adds to the list and OnDisable takes out. It is never destroyed,
// so it can still be used while the program's other statics are ending.
std::vector<StateMachine*>& Machines() {
    static auto* list = new std::vector<StateMachine*>();
    return *list;
}

std::string_view NameIn(std::string_view condition) {
    return condition.starts_with('!') ? condition.substr(1) : condition;
}

const std::string& NoName() {
    static const std::string none;
    return none;
}

}  // namespace

// Only transitions count here. A switch that is authored in the graph but named in no transition
// is unknown.
bool StateGraph::Knows(std::string_view parameter) const {
    for (const MachineLayer& layer : layers) {
        for (const MachineTransition& transition : layer.transitions) {
            for (const std::string& condition : transition.when) {
                if (NameIn(condition) == parameter) return true;
            }
        }
    }
    return false;
}

// Wrong names are only logged. Enter() finds no such state later and leaves the layer in the one
// it has.
void StateGraph::OnEnable() {
    for (const MachineLayer& layer : layers) {
        const auto check = [&](const std::string& state) {
            if (!state.empty() && state != "*" && !layer.states.Has(state)) {
                Log::Error("State graph " + Path() + ": layer \"" + layer.name + "\" has no state \"" + state + "\"");
            }
        };
        check(layer.start);
        for (const auto& [name, state] : layer.states) check(state.next);
        for (const MachineTransition& transition : layer.transitions) {
            check(transition.from);
            check(transition.to);
        }
    }
}

// What changes while a machine runs.
struct StateMachine::Run {
    struct Parameter {
        std::string name;
        bool on = false;
        bool isTrigger = false;
        // Marks a trigger that a transition has used in this step. It stays on until all layers
        // have moved, so one trigger can lead several layers on in the same frame.
        bool used = false;
    };
    struct Playing {
        // Both pointers lead into the graph's own states, so those must stay in place while the
        // run exists.
        const std::string* name = nullptr;
        const MachineState* state = nullptr;
        ClipCursor cursor;
        std::shared_ptr<ClipBinding> binding;
    };
    struct Layer {
        const MachineLayer* source = nullptr;
        Playing now;
        Playing before;  // while it fades away
        float fade = 0;
        float faded = 0;
        float weight = 1;
        // One binding for each state entered so far, kept so that coming back to a state needn't
        // look for its objects again.
        std::vector<std::pair<const MachineState*, std::shared_ptr<ClipBinding>>> bindings;
    };

    Ref<StateGraph> graph;
    std::vector<Layer> layers;
    std::vector<Parameter> parameters;
    bool unseen = true;

    Parameter* Find(std::string_view name) {
        for (Parameter& parameter : parameters) {
            if (parameter.name == name) return &parameter;
        }
        return nullptr;
    }

    // A parameter comes into being when it is first set, and whoever sets it last decides whether
    // it is a trigger or a switch.
    void Set(std::string_view name, bool on, bool isTrigger) {
        Parameter* parameter = Find(name);
        if (!parameter) {
            if (!graph || !graph->Knows(name)) return;
            parameter = &parameters.emplace_back();
            parameter->name = name;
        }
        parameter->on = on;
        parameter->isTrigger = isTrigger;
    }

    void Enter(SceneObject& host, Layer& layer, const std::string& name, float fade) {
        for (const auto& [stateName, state] : layer.source->states) {
            if (stateName != name) continue;
            // Only a fade needs the old clip. Without one it is dropped here, and the new clip has
            // its full share at once.
            layer.before = fade > 0 ? layer.now : Playing{};
            layer.fade = fade;
            layer.faded = 0;
            layer.now = {&stateName, &state, {}, nullptr};
            if (!state.clip) return;
            // Backwards, the clip's end is the beginning; Passes() counts from there too.
            if (state.speed < 0) layer.now.cursor.time = state.clip->Length();
            for (const auto& [known, binding] : layer.bindings) {
                // An incomplete binding isn't used again: it is replaced below, which gives
                // children that have appeared since a chance to be found.
                if (known == &state && binding->IsComplete()) layer.now.binding = binding;
            }
            if (!layer.now.binding) {
                std::erase_if(layer.bindings, [&](const auto& entry) { return entry.first == &state; });
                layer.now.binding = std::make_shared<ClipBinding>(host, *state.clip);
                layer.bindings.emplace_back(&state, layer.now.binding);
            }
            layer.now.binding->Restart();
            return;
        }
    }

    bool Holds(const MachineTransition& transition) {
        for (const std::string& condition : transition.when) {
            const Parameter* parameter = Find(NameIn(condition));
            // A name that was never set counts as off. With "Bell" on, "Bell" compares true with
            // false and passes, while "!Bell" compares true with true and fails.
            if ((parameter && parameter->on) == condition.starts_with('!')) return false;
        }
        return true;
    }

    void UseTriggers(const MachineTransition& transition) {
        for (const std::string& condition : transition.when) {
            if (Parameter* parameter = Find(NameIn(condition))) parameter->used = parameter->isTrigger && parameter->on;
        }
    }

    // Completed passes in the direction of play: a clip of 2 seconds at time 0.5 gives 0.25
    // forwards and 0.75 backwards. Without a clip, or with an empty one, it counts as ended.
    static float Passes(const Playing& playing) {
        const float length = playing.state && playing.state->clip ? playing.state->clip->Length() : 0;
        if (length <= 0) return 1;
        return playing.state->speed < 0 ? 1 - playing.cursor.time / length : playing.cursor.time / length;
    }

    // Takes at most one change per step, and the first transition that fits wins, so their order
    // in the graph matters.
    void Move(SceneObject& host, Layer& layer) {
        if (!layer.now.name) return;
        // The small margin makes up for rounding, so that a clip which rests a hair before its
        // end, say at 0.99995, still meets an "after" of 1.
        const float passes = Passes(layer.now) + 1e-4f;
        for (const MachineTransition& transition : layer.source->transitions) {
            // "*" leaves out the state it leads to; otherwise a condition that stays on would
            // start that state again every frame.
            const bool fromHere =
                transition.from == "*" ? transition.to != *layer.now.name : transition.from == *layer.now.name;
            if (!fromHere || passes < transition.after || !Holds(transition)) continue;
            UseTriggers(transition);
            Enter(host, layer, transition.to, transition.fade);
            return;
        }
        // Only when no transition was taken. A state without a clip counts as ended and goes on at
        // the next step.
        if (!layer.now.state->next.empty() && passes >= 1) Enter(host, layer, layer.now.state->next, 0);
    }

    static void Show(const Playing& playing, float weight) {
        if (playing.binding) playing.binding->Apply(playing.cursor.time, weight);
    }

    static void Show(const Layer& layer) {
        const Playing now = layer.now, before = layer.before;  // a clip may switch off its own machine
        // With a fade of 0.5 seconds of which 0.2 are over, the share is 0.4: the old clip is
        // applied at the layer's full weight, then the new one over it at 0.4 of that.
        const float share = layer.fade > 0 ? layer.faded / layer.fade : 1;
        const float weight = layer.weight;
        if (share < 1) Show(before, weight);
        Show(now, weight * share);
    }
};

StateMachine::StateMachine() = default;
StateMachine::~StateMachine() = default;

// Without a graph the run has no layers and no parameters, so setters do nothing and queries give
// their empty answers.
StateMachine::Run& StateMachine::Now() const {
    if (run) return *run;
    run = std::make_shared<Run>();
    run->graph = graph;
    if (!graph) return *run;
    for (const auto& [name, on] : graph->switches) run->Set(name, on, false);
    run->layers.reserve(graph->layers.size());
    for (const MachineLayer& source : graph->layers) {
        Run::Layer& layer = run->layers.emplace_back();
        layer.source = &source;
        layer.weight = source.weight;
        // A layer without states keeps its place, so that indices match those of the graph.
        if (source.states.Empty()) continue;
        run->Enter(*Host(), layer, source.start.empty() ? source.states.begin()->first : source.start, 0);
    }
    return *run;
}

void StateMachine::SetTrigger(std::string_view name) {
    Now().Set(name, true, true);
}
void StateMachine::ResetTrigger(std::string_view name) {
    // A switch of that name is left alone.
    if (Run::Parameter* parameter = Now().Find(name); parameter && parameter->isTrigger) parameter->on = false;
}
void StateMachine::SetBool(std::string_view name, bool value) {
    Now().Set(name, value, false);
}
bool StateMachine::GetBool(std::string_view name) const {
    const Run::Parameter* parameter = Now().Find(name);
    return parameter && parameter->on;
}

int StateMachine::LayerIndex(std::string_view name) const {
    const auto& layers = Now().layers;
    for (std::size_t i = 0; i < layers.size(); i++) {
        if (layers[i].source->name == name) return int(i);
    }
    return -1;
}
void StateMachine::SetLayerWeight(int layer, float weight) {
    auto& layers = Now().layers;
    if (layer >= 0 && layer < int(layers.size())) layers[std::size_t(layer)].weight = std::clamp(weight, 0.0f, 1.0f);
}

const std::string& StateMachine::CurrentState(int layer) const {
    const auto& layers = Now().layers;
    if (layer < 0 || layer >= int(layers.size())) return NoName();
    const std::string* name = layers[std::size_t(layer)].now.name;
    return name ? *name : NoName();
}
// A clip of 3 seconds at speed -1.5 takes 2 seconds. At speed 0 it would never end, and the answer
// is 0.
float StateMachine::CurrentLength(int layer) const {
    const auto& layers = Now().layers;
    if (layer < 0 || layer >= int(layers.size())) return 0;
    const MachineState* state = layers[std::size_t(layer)].now.state;
    return state && state->clip && state->speed != 0 ? state->clip->Length() / std::abs(state->speed) : 0;
}
float StateMachine::CurrentNormalizedTime(int layer) const {
    const auto& layers = Now().layers;
    if (layer < 0 || layer >= int(layers.size())) return 0;
    return Run::Passes(layers[std::size_t(layer)].now);
}
void StateMachine::Play(std::string_view state, int layer) {
    Run& now = Now();
    if (layer < 0 || layer >= int(now.layers.size())) return;
    now.Enter(*Host(), now.layers[std::size_t(layer)], std::string(state), 0);
    now.unseen = true;
}

void StateMachine::SetGraph(StateGraph* value) {
    graph = value;
    Rebind();
}
void StateMachine::Rebind() {
    // The next call of Now() builds a new run. A step that is under way holds the old one and sees
    // by the difference that it must stop.
    run.reset();
}

void StateMachine::OnEnable() {
    Machines().push_back(this);
}

// What was started after the animation step must not be drawn unposed.
void StateMachine::OnLateUpdate() {
    // Builds the run if there is none yet; a new one is unseen and gets its first pose here,
    // without time moving on.
    Now();
    const std::shared_ptr<Run> now = run;
    if (!std::exchange(now->unseen, false)) return;
    for (const Run::Layer& layer : now->layers) Run::Show(layer);
}

// When the object is deactivated, the component's own switch is still on, so the run is dropped
// and the machine begins anew later.
void StateMachine::OnDisable() {
    std::erase(Machines(), this);
    // Its own switch only pauses it.
    if (Enabled()) Rebind();
}

void StateMachine::Step(float delta) {
    // Tells after each call into a clip's events whether the machine still exists.
    const Ref<StateMachine> self = this;
    Now();
    const std::shared_ptr<Run> now = run;  // an event may bind it anew
    now->unseen = false;
    const auto goesOn = [&] { return self && run == now && ActiveAndEnabled(); };
    for (Run::Layer& layer : now->layers) {
        // Before the clips advance, so a state entered now already gets this frame's time.
        now->Move(*Host(), layer);
        if (layer.fade > 0) {
            layer.faded += delta;
            if (layer.faded >= layer.fade) {
                layer.fade = 0;
                layer.before = {};
            } else if (layer.before.binding) {
                layer.before.cursor.Advance(*layer.before.state->clip, delta * layer.before.state->speed);
            }
        }
        if (!layer.now.binding) continue;
        Clip* clip = layer.now.state->clip;
        const MachineState* state = layer.now.state;
        const ClipCursor::Stretch stretch = layer.now.cursor.Advance(*clip, delta * state->speed);
        Run::Show(layer);
        // Events of this stretch end as soon as one of them leads the layer into another state, or
        // stops or rebinds the machine.
        const auto sameState = [&] { return goesOn() && layer.now.state == state; };
        RaiseClipEvents(Host(), *clip, stretch, std::cref(sameState));
        if (!goesOn()) return;
    }
    for (Run::Parameter& parameter : now->parameters) {
        if (std::exchange(parameter.used, false)) parameter.on = false;
    }
}

void StateMachine::StepAll() {
    const float delta = Time::Delta();
    if (delta <= 0) return;
    const std::vector<StateMachine*>& machines = Machines();
    static std::vector<Ref<StateMachine>> now;  // clips switch machines on and off
    // A copy, since the list itself changes when machines are switched during the steps. One
    // destroyed meanwhile reads as none, and one switched off is passed over.
    now.assign(machines.begin(), machines.end());
    for (std::size_t i = 0; i < now.size(); i++) {
        if (StateMachine* machine = now[i]; machine && machine->ActiveAndEnabled()) machine->Step(delta);
    }
}

namespace {
const Game::Reset forgetsMachines([] { Machines().clear(); });
}  // namespace

}  // namespace Engine
