#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// The engine's run: what moves everything on by one frame, and what starts and ends it.
namespace Engine::Game {

struct Settings {
    bool headless = true;
    int width = 720;
    int height = 1280;
    std::string title;
    std::optional<std::uint64_t> seed;  // without one, chance goes on where it is
    std::string dataFolder;             // for the player's files, in place of the usual one
    std::string ownContent;             // a folder that is looked into before the game's own
};

// Readies content, chance, clock, sound and window. The game, its tests and its measurements all begin with it.
void Start(const Settings& settings);

// Functions that run once, after the first scene's creation and before its OnStart. One that throws is logged.
void AddStartup(std::function<void()> function);
struct Startup {
    explicit Startup(std::function<void()> function) { AddStartup(std::move(function)); }
};

// One frame of this length, in the order that the engine promises.
void Frame(float seconds);
void Frames(int count, float seconds = 1.0f / 60);  // for tests
void RunFor(float seconds);

void Quit();
bool IsQuitting();
void Pause(bool paused);
// Tells everybody to quit, then removes all scenes.
void End();
bool IsEnding();  // whoever isn't there by now isn't made any more

// As if the program had just started, for tests: objects, class-wide events, instances, caches, loaded content.
void ResetAll();
// Called by ResetAll, for state that lives in a class or a file.
struct Reset {
    explicit Reset(std::function<void()> function);
};

}  // namespace Engine::Game
