/*
 * Lays line-destroying tiles along a stair through the board, fills the rest with plain tiles,
 * destroys the one in the upper left corner and plays frames until no effect is running. Each
 * round fills the board anew while the timer is stopped, so only the chain counts. The frames it
 * took are reported as an average per round.
 */
#include <benchmark/benchmark.h>

#include "BareBoard.h"
#include "elements/effects/EffectsController.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/tiles/ComboTiles.h"

// What a whole chain of twenty special tiles costs, each of which sets off the next one.
namespace {

using namespace Gemvale::Core;

constexpr int Size = 11;

void TwentySpecialTilesGoOff(benchmark::State& state) {
    Engine::Game::ResetAll();
    auto* effects = Engine::NewObject("EffectsController")->AddComponent<EffectsController>();
    ControllerManager::Instance()->RegisterController(effects);
    BoardData* board = MakeBareBoard(Size, Size);
    Engine::SceneObject* templates = Engine::NewObject("Templates");
    // Kept inactive, so that the two effects serve as patterns for the tiles and do nothing
    // themselves.
    templates->SetActive(false);
    auto* row = Engine::NewObject("Row", templates)->AddComponent<LineDestroyElementEffect>();
    row->destroyRow = true;
    auto* column = Engine::NewObject("Column", templates)->AddComponent<LineDestroyElementEffect>();
    row->expansiveRatio = column->expansiveRatio = 1;

    int frames = 0;
    for (auto _ : state) {
        state.PauseTiming();
        for (int place = 0; place < Size * Size; place++) {
            Engine::SceneObject* made = Engine::NewObject("Tile", board->Host());
            // Place 12 is row 1, column 1, with step 0, and clears its row; place 13 has step 1
            // and clears its column. So (0, 0) hits (0, 1), that hits (1, 1), that hits (1, 2).
            // Eleven tiles have step 0 and ten have step 1: the first sets off twenty others.
            const int step = place % Size - place / Size;  // down a stair from the upper left
            if (step == 0 || step == 1) {
                auto* special = made->AddComponent<DestroyLineTile>();
                special->destroyEffectPrefab = step == 0 ? row->Host() : column->Host();
                Put(board, place / Size, place % Size, special);
            } else {
                Put(board, place / Size, place % Size, made->AddComponent<DefaultTile>());
            }
        }
        state.ResumeTiming();
        board->At(0, 0)->Tile()->Destroy(nullptr);
        for (; effects->IsRunningEffects(); frames++) Engine::Game::Frames(1);
    }
    state.counters["frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
    Engine::Game::ResetAll();
}
BENCHMARK(TwentySpecialTilesGoOff)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
