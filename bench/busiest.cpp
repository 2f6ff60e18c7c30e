// The busiest moment of a level: twenty special tiles set each other off below a popup. Each of its frames, with all
// that the game does in it, is held against SDL alone drawing the very same triangles.
#include <algorithm>
#include <cstdio>
#include <vector>

#include "BareSdl.h"
#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"
#include "engine/system/Random.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "services/state/Savegame.h"

namespace {

constexpr int Level = 12;
constexpr int Frames = 180;  // of the chain
constexpr int Rounds = 5;    // the quickest of which counts
constexpr int Busiest = 20;  // frames

struct Frame {
    double game = 1e9, bare = 1e9;  // ms
    std::size_t triangles = 0;
};

void OpenLevel() {
    Engine::Random::Seed(1);
    Savegame::Current().SetNextLevel(Level);
    Engine::LoadScene("Game");
    Engine::Game::Frames(2);
    if (auto* tutorial = PellwynTutorialManager::Instance()) Engine::DestroyNow(tutorial->Host());
    auto* logic = Match3BoardGameLogic::Instance();
    while (!logic->IsReady() || !logic->CanFinishBoard()) Engine::Game::Frames(1);
    Engine::Game::Frames(60);
}

// The first of the special tiles that now stand all over the board.
DefaultTile* PlaceSpecials() {
    constexpr TileType kinds[] = {TileType::SPECIAL_BOMB, TileType::SPECIAL_ROW, TileType::SPECIAL_COLUMN};
    BoardData* board = BoardData::Current();
    DefaultTile* first = nullptr;
    int count = 0, place = 0;
    board->ApplyActionToAll([&](Match3BoardPiece* cell) {
        const DefaultTile* old = cell ? cell->Tile() : nullptr;
        if (!old || old->TileType() != TileType::NORMAL || place++ % 3 || count == 20) return;
        DefaultTile* tile = board->BoardRenderer()->SpawnSpecificTileAt(cell->BoardCoord(), kinds[count++ % 3],
                                                                        TileColorType::None, {}, false, false);
        if (!first) first = tile;
    });
    return first;
}

void PlayChain(std::vector<Frame>& frames) {
    OpenLevel();
    DefaultTile* first = PlaceSpecials();
    Engine::Game::Frames(30);
    GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
    first->Destroy(Match3BoardGameLogic::Instance());
    for (Frame& frame : frames) {
        const double game = MeasureFrame();
        frame.game = std::min(frame.game, game);
        frame.bare = std::min(frame.bare, Measure(DrawBare));
        frame.triangles = Triangles();
    }
}

}  // namespace

int main() {
    const std::string folder = "/tmp/vardenne-bench-" + Engine::Random::Guid();
    // Small, since this machine may paint with its processor.
    Engine::Game::Start({.headless = false, .width = 360, .height = 640, .dataFolder = folder});

    std::vector<Frame> frames(Frames);
    for (int round = 0; round < Rounds; round++) PlayChain(frames);
    std::ranges::sort(frames, std::greater(), &Frame::triangles);
    double game = 0, bare = 0;
    for (int i = 0; i < Busiest; i++) game += frames[i].game / Busiest, bare += frames[i].bare / Busiest;
    std::printf("%zu triangles: a frame of the game %.2f ms, SDL alone %.2f ms, ratio %.2f\n", frames[0].triangles,
                game, bare, game / bare);
    Engine::Game::End();
    Engine::Files::Delete(folder);
}
