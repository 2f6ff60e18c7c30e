/*
 * Starts the engine, moves it on frame by frame, and ends or resets it. Frame goes from time and
 * scene changes through input, fixed steps, updates and animation to destruction and drawing, so
 * later steps work on what earlier ones left. The flags of one run sit together in TheRun, apart
 * from the lists of startup and reset functions, which stay registered from run to run.
 */
#include "engine/Game.h"

#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/content/Resources.h"
#include "engine/debug/DebugPass.h"
#include "engine/drawing/AtlasPage.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/objects/Life.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/physics/KinematicBody.h"
#include "engine/physics/Trigger.h"
#include "engine/system/Audio.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/system/Web.h"
#include "engine/tween/Tween.h"

namespace Engine {

namespace {

struct Run {
    bool quitting = false;
    bool ending = false;
    bool startedUp = false;
};

Run& TheRun() {
    static auto* run = new Run();
    return *run;
}

// These belong to the program, not to one game, and so outlive a reset.
std::vector<std::function<void()>>& Startups() {
    // Made on first use, so that global Startup objects can register before main in whatever order
    // files are initialised. It is never deleted, so order of destruction at exit doesn't matter
    // either.
    static auto* list = new std::vector<std::function<void()>>();
    return *list;
}
std::vector<std::function<void()>>& Resets() {
    static auto* list = new std::vector<std::function<void()>>();
    return *list;
}

template <class Step>
void Do(const Step& step) {
    Guarded(nullptr, step);
}

}  // namespace

// Call it only from within a catch block: the bare throw rethrows the exception being handled, and
// without one the program terminates.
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

void AddStartup(std::function<void()> function) {
    Startups().push_back(std::move(function));
}
Reset::Reset(std::function<void()> function) {
    Resets().push_back(std::move(function));
}

void Start(const Settings& settings) {
    if (!settings.dataFolder.empty()) Files::SetDataFolder(settings.dataFolder);
    std::vector<std::string> folders = Resources::ShippedFolders();
    if (!settings.ownContent.empty()) folders.insert(folders.begin(), settings.ownContent);
    Resources::SetFolders(folders);
    if (settings.seed) Random::Seed(*settings.seed);
    if (settings.headless) {
        Clock::Set(Clock::Utc());  // from now on it goes as fast as the game
    } else {
        Audio::Start();
    }
    Window::Open(settings);
}

void Frame(float seconds) {
    // Time and clock move first, so that everything below sees this frame's time.
    Time::Steps::BeginFrame(seconds);
    Clock::Advance(seconds);
    Do(Web::Pump);
    Do(Audio::Pump);
    if (Life::ChangeScenes()) AtlasPage::Hurry();
    Life::FreeOldest();
    if (!TheRun().startedUp && !Scenes().empty()) {
        // Set before the loop, so that a startup function that runs a frame itself doesn't set
        // them all off again.
        TheRun().startedUp = true;
        for (const auto& startup : Startups()) Do(startup);
    }
    Life::StartNew();
    Do(Input::Update);
    // Runs as often as BeginFixedStep allows, which may be several times in a frame or not at all.
    while (Time::Steps::BeginFixedStep()) {
        Life::FixedUpdate();
        Do(KinematicBody::BeginStep);
        Do(Triggers::Step);
        RoutineScheduler::AfterFixedStep();
        Time::Steps::EndFixedStep();
    }
    Life::Update();
    RoutineScheduler::AfterUpdate();
    // The tweens step in two groups, one before clips and state machines and one after, so the
    // second acts on what the animation has set.
    Do([] { Tweens::Step(false); });
    Do(ClipPlayer::StepAll);
    Do(StateMachine::StepAll);
    Do([] { Tweens::Step(true); });
    Life::StartNew();
    Life::LateUpdate();
    // Comes before drawing, so that the picture no longer shows what was doomed during the
    // updates.
    Life::DestroyDoomed();
    Life::StartNew();
    Do(DebugPass::Run);
    Do(Window::DrawFrame);
    RoutineScheduler::AtEndOfFrame();
}

void Frames(int count, float seconds) {
    for (int i = 0; i < count; i++) Frame(seconds);
}

void RunFor(float seconds) {
    // The small allowance keeps rounding in the summed time from costing an extra frame. Only
    // whole frames run: 0.5 seconds take 30 of them, 0.51 take 31. Quit stops the loop early.
    const double end = Time::NowExact() + seconds - 1e-6;
    while (Time::NowExact() < end && !IsQuitting()) Frame(1.0f / 60);
}

void Quit() {
    // Only sets a flag; the current frame runs to its end, and whoever loops over Frame must ask
    // IsQuitting.
    TheRun().quitting = true;
}
bool IsQuitting() {
    return TheRun().quitting;
}
void Pause(bool paused) {
    Life::TellPause(paused);
}

void End() {
    // Set first, so that IsEnding is already true for whatever runs during the quit message and
    // the removal.
    TheRun().ending = true;
    Life::TellQuit();
    Life::RemoveEverything();
}
bool IsEnding() {
    return TheRun().ending;
}

void ResetAll() {
    // Objects go before the reset functions, so their removal still finds the state those clear.
    // The flags go last; startedUp is then false, and the startup functions run again with the
    // next first scene.
    Life::RemoveEverything();
    RoutineScheduler::Clear();
    for (const auto& reset : Resets()) Do(reset);
    OnSceneLoaded.Clear();
    OnSceneUnloaded.Clear();
    Time::Steps::Reset();
    TheRun() = {};
}

}  // namespace Game
}  // namespace Engine
