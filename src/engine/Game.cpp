#include "engine/Game.h"

#include <chrono>

#include "engine/Life.h"
#include "engine/Resources.h"
#include "engine/RoutineScheduler.h"
#include "engine/Time.h"
#include "engine/system/Log.h"

namespace Engine {

namespace {

// After a stall the game doesn't run after what was missed.
constexpr float longestFrame = 0.25f;

struct Run {
    double now = 0;       // game time
    double fixedNow = 0;  // of the last fixed step
    double real = 0;
    float delta = 0;
    float realDelta = 0;
    float scale = 1;
    std::int64_t frame = 0;
    bool inFixedStep = false;
    bool quitting = false;
    bool startedUp = false;
};

Run& TheRun() {
    static auto* run = new Run();
    return *run;
}

// These belong to the program, not to one game, and so outlive a reset.
std::vector<std::function<void()>>& Startups() {
    static auto* list = new std::vector<std::function<void()>>();
    return *list;
}
std::vector<std::function<void()>>& Resets() {
    static auto* list = new std::vector<std::function<void()>>();
    return *list;
}

void Do(const std::function<void()>& step) {
    if (step) Guarded(nullptr, step);
}

}  // namespace

namespace Time {
float Now() {
    return float(NowExact());
}
double NowExact() {
    return TheRun().inFixedStep ? TheRun().fixedNow : TheRun().now;
}
float Delta() {
    return TheRun().inFixedStep ? FixedStep : TheRun().delta;
}
std::int64_t Frame() {
    return TheRun().frame;
}
float Scale() {
    return TheRun().scale;
}
void SetScale(float value) {
    if (value < 0) {
        Log::Error("Time can't run backwards");
        return;
    }
    TheRun().scale = value;
}
float RealNow() {
    return float(TheRun().real);
}
float RealDelta() {
    return TheRun().realDelta;
}
}  // namespace Time

void LogCurrentException(const Object* owner) {
    const std::string who = owner ? "[" + owner->ToText() + "] " : "";
    try {
        throw;
    } catch (const std::exception& exception) {
        Log::Error(who + exception.what());
    } catch (...) {
        Log::Error(who + "an unknown exception");
    }
}

namespace Game {

Steps& EngineSteps() {
    static auto* steps = new Steps();
    return *steps;
}

void AddStartup(std::function<void()> function) {
    Startups().push_back(std::move(function));
}
void AddReset(std::function<void()> function) {
    Resets().push_back(std::move(function));
}

void Frame(float seconds) {
    Run& run = TheRun();
    const Steps& steps = EngineSteps();
    run.realDelta = seconds;
    run.real += seconds;
    run.delta = std::min(seconds, longestFrame) * run.scale;
    run.now += run.delta;
    run.frame++;

    Do(steps.services);
    Life::ChangeScenes();
    Life::FreeOldest();
    if (!run.startedUp && !Scenes().empty()) {
        run.startedUp = true;
        for (const auto& startup : Startups()) Do(startup);
    }
    Life::StartNew();
    Do(steps.input);
    while (run.fixedNow + Time::FixedStep <= run.now + 1e-6) {
        run.fixedNow += Time::FixedStep;
        run.inFixedStep = true;
        Life::FixedUpdate();
        Do(steps.physics);
        RoutineScheduler::AfterFixedStep();
        run.inFixedStep = false;
    }
    Life::Update();
    RoutineScheduler::AfterUpdate();
    Do(steps.tweens);
    Do(steps.animation);
    Life::StartNew();
    Life::LateUpdate();
    Life::DestroyDoomed();
    Life::StartNew();
    Do(steps.draw);
    RoutineScheduler::AtEndOfFrame();
}

void Frames(int count, float seconds) {
    for (int i = 0; i < count; i++) Frame(seconds);
}

void RunFor(float seconds) {
    const double end = TheRun().now + seconds - 1e-6;
    while (TheRun().now < end && !IsQuitting()) Frame(1.0f / 60);
}

void Quit() {
    TheRun().quitting = true;
}
bool IsQuitting() {
    return TheRun().quitting;
}
void Pause(bool paused) {
    Life::TellPause(paused);
}

void End() {
    TheRun().quitting = true;
    Life::TellQuit();
    Life::RemoveEverything();
}

void ResetAll() {
    Life::RemoveEverything();
    RoutineScheduler::Clear();
    for (const auto& reset : Resets()) Do(reset);
    OnSceneLoaded.Clear();
    OnSceneUnloaded.Clear();
    TheRun() = {};
}

}  // namespace Game
}  // namespace Engine
