#include <benchmark/benchmark.h>

#include "board/BoardData.h"
#include "board/Match3BoardGameLogic.h"
#include "board/Match3BoardRenderer.h"
#include "elements/DefaultBoardPiece.h"
#include "elements/DefaultTile.h"
#include "elements/Move.h"
#include "engine/Game.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "matching/ControllerManager.h"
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
    Engine::SceneObject* object = Engine::NewObject("Board");
    auto* board = object->AddComponent<BoardData>();
    object->AddComponent<Match3BoardRenderer>();
    board->SetNumRows(Rows);
    board->SetNumColumns(Columns);
    board->CreateGrid();
    for (int row = 0; row < Rows; row++) {
        for (int column = 0; column < Columns; column++) {
            auto* cell = Engine::NewObject("Cell", object)->AddComponent<DefaultBoardPiece>();
            cell->InitComponent(false);
            cell->GravityIndex = row;
            board->Set(row, column, cell);
            cell->SetLocalPosition({column, -row, 0});
        }
    }
    board->SetBottomRow(Rows - 1);
    board->ApplyActionToAll([](Match3BoardPiece* cell) { cell->UpdateLinks(); });
    Match3BoardGameLogic::Instance()->OnChangeBoard(nullptr, board);

    const auto refill = [&] {
        for (int row = 0; row < 9; row++) {
            for (int column = 0; column < Columns; column++) {
                Engine::SceneObject* made = Engine::NewObject("Tile", object);
                made->AddComponent<Move>();
                auto* tile = made->AddComponent<DefaultTile>();
                tile->InitComponent(false);
                board->At(row, column)->SetTile(tile, TileEvents::Raise);
                board->At(row, column)->ResetTilePosition();
            }
        }
    };
    int steps = 0;
    for (auto _ : state) {
        if (steps++ % 500 == 0) {
            state.PauseTiming();
            board->ApplyActionToAll([](Match3BoardPiece* cell) {
                if (DefaultTile* tile = cell->Tile()) tile->Destroy(nullptr, true, false);
            });
            Engine::Game::Frames(1);
            refill();
            state.ResumeTiming();
        }
        Engine::Game::Frame(Engine::Time::FixedStep);
    }
    Engine::Game::ResetAll();
}
BENCHMARK(FullBoardFalls)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
