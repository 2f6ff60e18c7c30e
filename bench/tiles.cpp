// What the game's own board costs the engine: making and removing tiles, and a level that nobody touches.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "devtools/LevelRun.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"

namespace {
std::atomic<std::int64_t> allocations{0};
}

void* operator new(std::size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

namespace {

using namespace Engine;

void Begin() {
    static const std::string data = [] {
        char folder[] = "/tmp/bench-tiles-XXXXXX";
        return std::string(mkdtemp(folder));
    }();
    Files::SetDataFolder(data);
    Game::ResetAll();
    Resources::SetFolders(Resources::ShippedFolders());
}

// From the second scene on, since the first one also reads pictures and templates. Every thousand tiles the scene
// changes, which gives their memory back.
void MakeAndRemoveATile(benchmark::State& state) {
    Begin();
    const SceneObject* tile = LoadTemplate("Gemvale/Prefabs/Tiles/TileRed");
    const auto changeScene = [] {
        LoadScene("Empty");
        Game::Frame(1.0f / 60);
    };
    for (int i = 0; i < 1000; i++) DestroyNow(Instantiate(tile));
    changeScene();
    int made = 0;
    for (auto _ : state) {
        DestroyNow(Instantiate(tile));
        if (++made % 1000 == 0) changeScene();
    }
    Game::ResetAll();
}
BENCHMARK(MakeAndRemoveATile)->Unit(benchmark::kMicrosecond);

// One frame of a level that waits for the player. Only those in which a hint is looked for should need memory.
void RestingLevel(benchmark::State& state, bool isDrawn) {
    Begin();
    Window::Open({.headless = !isDrawn, .width = 180, .height = 320});
    LevelRun::Order order;
    order.level = 3;
    order.seed = 1;
    LevelRun::Begin(order);
    Game::RunFor(20);
    std::int64_t allocating = 0;
    for (auto _ : state) {
        const std::int64_t before = allocations;
        Game::Frame(1.0f / 60);
        allocating += allocations != before;
    }
    state.counters["allocating %"] = 100.0 * double(allocating) / double(state.iterations());
    Game::ResetAll();
    Window::Close();
}
BENCHMARK_CAPTURE(RestingLevel, without_a_window, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(RestingLevel, on_screen, true)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
