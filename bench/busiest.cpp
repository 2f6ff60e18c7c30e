// The busiest moment of a level: twenty special tiles set each other off below a popup. Each of its frames, with all
// that the game does in it, is held against SDL alone drawing the very same triangles.
#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <vector>

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"
#include "engine/system/Random.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "services/state/PellwynBlackboard.h"

namespace {

constexpr int Level = 12;
constexpr int Frames = 180;  // of the chain
constexpr int Rounds = 5;    // the quickest of which counts
constexpr int Busiest = 20;  // frames

// What was drawn in a frame.
struct Call {
    SDL_Texture* texture;
    SDL_BlendMode mode;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
};
std::vector<Call> calls;
bool isWatching = false;

using RenderGeometry = int (*)(SDL_Renderer*, SDL_Texture*, const SDL_Vertex*, int, const int*, int);
const auto renderGeometry = reinterpret_cast<RenderGeometry>(dlsym(RTLD_NEXT, "SDL_RenderGeometry"));

struct Frame {
    double game = 1e9, bare = 1e9;  // ms
    std::size_t triangles = 0;
};

template <class Work>
double Measure(const Work& work) {
    const std::clock_t begin = std::clock();  // of the processor, since other programs may take the machine in between
    work();
    Uint32 pixel;  // waits until all is drawn
    const SDL_Rect one{0, 0, 1, 1};
    SDL_RenderReadPixels(Engine::Window::Renderer(), &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
    return 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC;
}

void DrawBare() {
    SDL_Renderer* renderer = Engine::Window::Renderer();
    SDL_RenderClear(renderer);
    for (const Call& call : calls) {
        if (call.texture) SDL_SetTextureBlendMode(call.texture, call.mode);
        renderGeometry(renderer, call.texture, call.vertices.data(), int(call.vertices.size()), call.indices.data(),
                       int(call.indices.size()));
    }
    SDL_RenderPresent(renderer);
}

void OpenLevel() {
    Engine::Random::Seed(1);
    PellwynBlackboard::Instance()->savegame.SetNextLevel(Level);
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
    BoardData* board = Match3BoardGameLogic::Instance()->CurrentBoardData();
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
    first->Destroy(Match3BoardGameLogic::Instance(), true, true);
    for (Frame& frame : frames) {
        calls.clear();
        isWatching = true;
        const double game = Measure([] { Engine::Game::Frames(1); });
        isWatching = false;
        frame.game = std::min(frame.game, game);
        frame.bare = std::min(frame.bare, Measure(DrawBare));
        frame.triangles = 0;
        for (const Call& call : calls) frame.triangles += call.indices.size() / 3;
    }
}

}  // namespace

// Stands before SDL's own.
extern "C" int SDL_RenderGeometry(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Vertex* vertices, int count,
                                  const int* indices, int indexCount) {
    if (isWatching) {
        SDL_BlendMode mode = SDL_BLENDMODE_BLEND;
        if (texture) SDL_GetTextureBlendMode(texture, &mode);
        calls.push_back({texture, mode, {vertices, vertices + count}, {indices, indices + indexCount}});
    }
    return renderGeometry(renderer, texture, vertices, count, indices, indexCount);
}

int main() {
    const std::string folder = "/tmp/vardenne-bench-" + Engine::Random::Guid();
    Engine::Files::SetDataFolder(folder);
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    Engine::Game::Settings settings;
    settings.headless = false;
    settings.width = 360, settings.height = 640;  // small, since this machine may paint with its processor
    Engine::Window::Open(settings);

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
