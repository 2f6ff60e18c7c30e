/*
 * Times the match finder with Google Benchmark on boards built in code. MakeBoard clears the
 * engine, fills 81 cells with tiles coloured by the function it is given, and hands back a finder
 * tied to that board. Each benchmark builds its board before the timed loop and clears the engine
 * after it, so none works on the objects of another.
 */
#include <benchmark/benchmark.h>

#include "board/grid/BoardData.h"
#include "board/grid/ConfigLevel.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultBoardPiece.h"
#include "elements/DefaultTile.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "matching/finder/MatchesFinderByTiles.h"

// What it costs to look at a full board of 9 by 9 cells with the game's own rules. The first is done whenever the board
// comes to rest, the second also tries each swap.
namespace Gemvale::Core {
namespace {

MatchesFinderByTiles* MakeBoard(const std::function<TileColorType(int, int)>& colorAt) {
    Engine::Game::ResetAll();
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    auto* board = Engine::NewObject("Board")->AddComponent<BoardData>();
    Engine::NewObject("ConfigLevel", board->Host())->AddComponent<Data::ConfigLevel>()->CombosEnabled = true;
    board->SetNumRows(9);
    board->SetNumColumns(9);
    board->CreateGrid();
    board->SetBottomRow(8);
    for (int row = 0; row < 9; row++) {
        for (int column = 0; column < 9; column++) {
            auto* cell = Engine::NewObject("Cell", board->Host())->AddComponent<DefaultBoardPiece>();
            board->Set(row, column, cell);
            auto* tile = Engine::NewObject("Tile", board->Host())->AddComponent<DefaultTile>();
            tile->SetTileColor(colorAt(row, column));
            cell->SetTile(tile);
        }
    }
    // Waits until both loops are done, so UpdateLinks never sees a half filled board.
    board->ApplyActionToAll([](Match3BoardPiece* cell) { cell->UpdateLinks(); });
    Match3BoardGameLogic::Instance()->SetCurrentBoardData(board);
    auto* source = Engine::LoadTemplate("Gemvale/Configuration/MatchesFinder");
    auto* finder = Engine::Instantiate(source)->Get<MatchesFinderByTiles>();
    finder->SetBoard(board);
    return finder;
}

// No three alike anywhere, as on a board at rest.
TileColorType AtRest(int row, int column) {
    // One step right adds 1 and one step down adds 2, neither a multiple of 5, so neighbours
    // always differ: row 0 begins 1, 2, 3 and row 1 begins 3, 4, 5.
    return TileColorType(1 + (row * 2 + column) % 5);
}
// Lines everywhere.
TileColorType Striped(int row, int /*column*/) {
    // The column is ignored: row 0 is nine tiles of colour 1, and row 5 has colour 1 again.
    return TileColorType(1 + row % 5);
}

void SearchBoard(benchmark::State& state, TileColorType (*colorAt)(int, int)) {
    MatchesFinderByTiles* finder = MakeBoard(colorAt);
    for (auto _ : state) benchmark::DoNotOptimize(finder->FindMatches());
    // What the last pass left, read before ResetAll clears the game the finder was made in.
    state.counters["matches"] = double(finder->matchAdvancedData.size());
    Engine::Game::ResetAll();
}
BENCHMARK_CAPTURE(SearchBoard, at_rest, AtRest)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SearchBoard, full_of_lines, Striped)->Unit(benchmark::kMicrosecond);

void SearchMoves(benchmark::State& state) {
    MatchesFinderByTiles* finder = MakeBoard(AtRest);
    for (auto _ : state) finder->FindPossibleMatches();
    Engine::Game::ResetAll();
}
BENCHMARK(SearchMoves)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Gemvale::Core

BENCHMARK_MAIN();
