#pragma once

#include <functional>
#include <string>

// The engine's run: what moves everything on by one frame, and what starts and ends it.
namespace Engine::Game {

struct Settings {
    bool headless = false;
    int width = 720;
    int height = 1280;
    std::uint64_t seed = 0;
    float frameRate = 60;  // without a window each frame lasts exactly 1 / frameRate
};

// Functions that run once, after the first scene's creation and before its OnStart. One that throws is logged.
void AddStartup(std::function<void()> function);
struct Startup {
    explicit Startup(std::function<void()> function) { AddStartup(std::move(function)); }
};

// One frame of this length, in the order that the engine promises.
void Frame(float seconds);
void Frames(int count, float seconds = 1.0f / 60);  // for tests
void RunFor(float seconds);

// Steps that belong to other parts of the engine, set when those start.
struct Steps {
    std::function<void()> input, tweens, animation, physics, draw, services;
};
Steps& EngineSteps();

void Quit();
bool IsQuitting();
void Pause(bool paused);
// Tells everybody to quit, then removes all scenes.
void End();

// As if the program had just started, for tests: objects, class-wide events, instances, caches, loaded content.
void ResetAll();
// Called by ResetAll, for state that lives in a class.
void AddReset(std::function<void()> function);

}  // namespace Engine::Game
