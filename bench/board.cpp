#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>
#include <nlohmann/json.hpp>

#include "board/grid/BoardData.h"
#include "board/level/LevelData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Random.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "services/state/Savegame.h"

// What it costs to build a full board of 9 by 9 cells from its level file, and to play a cascade that moves all of it.
// bench/matching.cpp measures the searches in between.
namespace {

constexpr int Size = 9;
std::size_t allocations = 0;

// The first level, made so large, and with a goal that nobody reaches.
std::string LargeLevel() {
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    Engine::Json level = Engine::ParseJson(*Engine::Files::ReadText(Engine::Resources::FileOf("Levels/Level_1.json")));
    Engine::Json& board = level["bs"][0];
    Engine::Json cells = Engine::Json::array();
    for (int row = 0; row < Size; row++) {
        for (int column = 0; column < Size; column++) {
            const int sourceRow = row == 0 ? 0 : 1;  // only the top row has spawners
            for (Engine::Json cell : board["bp"]) {
                if (cell["r"] != sourceRow || cell["c"] != 0) continue;
                cell["r"] = cell["gvi"] = row;
                cell["c"] = column;
                cells.push_back(cell);
            }
        }
    }
    board["bp"] = cells;
    board["bs"]["r"] = board["bs"]["vr"] = board["bs"]["c"] = Size;
    board["wc"]["min"] = 1'000'000;
    return Engine::WriteJson(level);
}

void BuildLevel(benchmark::State& state) {
    Engine::Game::ResetAll();
    const std::string text = LargeLevel();
    for (auto _ : state) {
        Engine::SceneObject* level =
            Gemvale::Serialization::LevelGameObjectSerializer::DeserializeLevelDataToGameObjectFromStringText(text);
        level->Get<LevelData>()->InitComponent();
        state.PauseTiming();
        Engine::DestroyNow(level);
        state.ResumeTiming();
    }
    Engine::Game::ResetAll();
}
BENCHMARK(BuildLevel)->Unit(benchmark::kMillisecond);

// The game's scene with the large level in it.
class LargeGame {
public:
    LargeGame() {
        Engine::Game::ResetAll();
        Engine::Files::SetDataFolder(content + "/player");
        Engine::Files::Write(content + "/Levels/Level_1.json", LargeLevel());
        auto folders = Engine::Resources::ShippedFolders();
        folders.insert(folders.begin(), content);
        Engine::Resources::SetFolders(folders);
        Engine::Random::Seed(1);
        Savegame::Current().SetNextLevel(1);
        Engine::LoadScene("Game");
        Engine::Game::Frames(2);
        logic = Match3BoardGameLogic::Instance();
        Rest();
        if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
    }
    ~LargeGame() {
        Engine::Game::ResetAll();
        Engine::Files::Delete(content);
    }

    int Rest() {
        int frames = 0;
        for (; !logic->IsReady() || !logic->CanFinishBoard(); frames++) Engine::Game::Frames(1);
        return frames;
    }

    Match3BoardGameLogic* logic;

private:
    std::string content = "/tmp/vardenne-bench-" + Engine::Random::Guid();
};

// One frame in which nothing happens. Nothing should be allocated then.
void RestingLevel(benchmark::State& state) {
    LargeGame game;
    Engine::Game::Frames(600);
    const std::size_t before = allocations;
    for (auto _ : state) Engine::Game::Frames(1);
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(RestingLevel)->Unit(benchmark::kMicrosecond);

// The lower three rows go at once: everything falls, new tiles come, and what they match goes too, until all is at
// rest.
void FullCascade(benchmark::State& state) {
    LargeGame game;
    const BoardData* board = game.logic->CurrentBoardData();
    int frames = 0;
    for (auto _ : state) {
        game.logic->MatchesFinder->BeginCascade();
        for (int place = (Size - 3) * Size; place < Size * Size; place++) {
            DefaultTile* tile = board->At(place / Size, place % Size)->Tile();
            if (tile) tile->Destroy(game.logic);
        }
        frames += game.Rest();
    }
    state.counters["frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FullCascade)->Unit(benchmark::kMillisecond);

}  // namespace

void* operator new(std::size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

BENCHMARK_MAIN();
