/*
 * Fills the top nine rows of a very tall board with tiles that can move, then times one fixed step
 * per round while they fall. Every 500 steps, with the timer stopped, the tiles are destroyed and
 * nine new rows are put in at the top.
 */
#include <benchmark/benchmark.h>

#include "BareBoard.h"
#include "elements/Move.h"
#include "engine/Time.h"
#include "matching/MoveController.h"

// What one fixed step of a board costs in which every tile falls.
namespace {

using namespace Gemvale::Core;

constexpr int Rows = 200;  // far enough to fall while it is measured
constexpr int Columns = 9;

void FullBoardFalls(benchmark::State& state) {
    Engine::Game::ResetAll();
    auto* controllers = ControllerManager::Instance();
    controllers->RegisterController(Engine::NewObject("MoveController")->AddComponent<MoveController>());
    BoardData* board = MakeBareBoard(Rows, Columns);
    Match3BoardGameLogic::Instance()->OnChangeBoard(nullptr, board);

    const auto refill = [&] {
        for (int row = 0; row < 9; row++) {
            for (int column = 0; column < Columns; column++) {
                Engine::SceneObject* made = Engine::NewObject("Tile", board->Host());
                // Added before Put initializes the tile, so that the object is complete by then.
                made->AddComponent<Move>();
                Put(board, row, column, made->AddComponent<DefaultTile>());
            }
        }
    };
    int steps = 0;
    for (auto _ : state) {
        // True for steps 0, 500, 1000 and so on; the first round thus fills the board as well.
        if (steps++ % 500 == 0) {
            state.PauseTiming();
            board->ApplyActionToAll([](Match3BoardPiece* cell) {
                if (DefaultTile* tile = cell->Tile()) tile->Destroy(nullptr, true, false);
            });
            Engine::Game::Frames(1);
            refill();
            state.ResumeTiming();
        }
        // Exactly one fixed step long, so a round measures one step.
        Engine::Game::Frame(Engine::Time::FixedStep);
    }
    Engine::Game::ResetAll();
}
BENCHMARK(FullBoardFalls)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
