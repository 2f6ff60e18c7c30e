/*
 * Times parts of the engine one at a time: updates with tweens and routines, events, handles and
 * state machines. Each benchmark resets the game before it makes its objects and again when it is
 * done, so none pays for what another left behind. Objects are made ahead of the loop and stay out
 * of the time.
 */
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

// What the engine's own work costs. A frame is 16 ms long; ten thousand busy objects should take less than 5 of them.
namespace {

using namespace Engine;

// Does next to nothing in each call, so that what is measured is the engine's way to it.
class Busy : public Component {
public:
    int frames = 0;
    int heard = 0;
    void OnUpdate() override { frames++; }
    void Hear(int value) { heard += value; }
    // Never ends by itself, which gives the engine one routine to resume per object and frame.
    Routine Wait() {
        while (true) co_await NextFrame();
    }
    // Has no wait in it; the co_return is what makes it a routine at all.
    Routine Short() {
        heard++;
        co_return;
    }

private:
    BOOST_DESCRIBE_CLASS(Busy, (Component), (), (), (frames))
};
REGISTER_CLASS(Busy)

void TenThousandObjects(benchmark::State& state) {
    Game::ResetAll();
    for (int i = 0; i < 10000; i++) {
        SceneObject* object = NewObject("Busy");
        Busy* busy = object->AddComponent<Busy>();
        // Loops without end, back and forth, so the object stays busy however long the measuring
        // takes.
        MoveLocal(object, {1, 2, 3}, 1).SetLoops(-1, LoopKind::Yoyo);
        StartRoutine(busy, busy->Wait());
    }
    // Gets the first frames, with the work of starting up, out of the way.
    Game::Frames(2);
    for (auto _ : state) Game::Frame(1.0f / 60);
    Game::ResetAll();
}
BENCHMARK(TenThousandObjects)->Unit(benchmark::kMillisecond);

void StartAndEndARoutine(benchmark::State& state) {
    Game::ResetAll();
    Busy* busy = NewObject("Busy")->AddComponent<Busy>();
    for (auto _ : state) StartRoutine(busy, busy->Short());
    Game::ResetAll();
}
BENCHMARK(StartAndEndARoutine);

void RaiseAnEvent(benchmark::State& state) {
    Game::ResetAll();
    Busy* busy = NewObject("Busy")->AddComponent<Busy>();
    Event<int> event;
    event.Add(busy, &Busy::Hear);
    for (auto _ : state) event.Raise(1);
    // Uses the sum, or the compiler might drop the work that leads to it.
    benchmark::DoNotOptimize(busy->heard);
    Game::ResetAll();
}
BENCHMARK(RaiseAnEvent);

void ReadThroughAHandle(benchmark::State& state) {
    Game::ResetAll();
    const Ref<Busy> busy = NewObject("Busy")->AddComponent<Busy>();
    for (auto _ : state) {
        // Keeps the compiler from checking the handle once and leaving the check out of the loop.
        benchmark::DoNotOptimize(busy);
        if (busy) benchmark::DoNotOptimize(busy->frames);
    }
    Game::ResetAll();
}
BENCHMARK(ReadThroughAHandle);

void ReplaceATween(benchmark::State& state) {
    Game::ResetAll();
    SceneObject* object = NewObject("Busy");
    Tween tween;
    for (auto _ : state) {
        for (int i = 0; i < 100; i++) {
            // Ends the previous tween first, or two would move the same object. In the first round
            // the tween is still empty.
            tween.Kill();
            tween = MoveLocal(object, {1, 2, 3}, 1);
        }
        Game::Frame(1.0f / 60);
    }
    // Counts replacements rather than rounds, so the one frame after each hundred is spread over
    // them.
    state.SetItemsProcessed(state.iterations() * 100);
    Game::ResetAll();
}
BENCHMARK(ReplaceATween);

// As many as the tiles of a large board, each at rest in a state of its own.
void AHundredRestingStateMachines(benchmark::State& state) {
    Game::ResetAll();
    Clip* clip = CreateAsset<Clip>();
    // Lasts half a second. The last track moves the child named "Picture", so each tile below
    // needs one.
    Populate(*clip, ParseJson(R"({"tracks": {"scale": [[0, 0], [0.5, 1]], "rotation": [[0, 0], [0.5, 0]],
                                  "Picture: position": [[0, [0, 0, 0]], [0.5, [0, 1, 0]]]}})"));
    StateGraph* graph = CreateAsset<StateGraph>();
    MachineLayer& layer = graph->layers.emplace_back();
    layer.states["Idle"].clip = clip;
    // Nothing here ever sends "Tap", so the transition is there to be checked but isn't taken.
    layer.transitions.push_back({.from = "Idle", .to = "Idle", .when = {"Tap"}});
    for (int i = 0; i < 100; i++) {
        SceneObject* object = NewObject("Tile");
        NewObject("Picture", object);
        object->AddComponent<StateMachine>()->SetGraph(graph);
    }
    // Twice as long as the clip, so that all of them have come to its end.
    Game::RunFor(1);
    for (auto _ : state) Game::Frame(1.0f / 60);
    Game::ResetAll();
}
BENCHMARK(AHundredRestingStateMachines)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
