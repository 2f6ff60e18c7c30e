// What the engine needs to draw a full screen of sprites, next to SDL alone with the same quads.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/drawing/Batches.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"

using namespace Engine;

namespace {

constexpr int Count = 400;

// Twenty to a row, half a unit apart, with the middle at the origin: 0 gives (-4.75, -4.75), 399
// gives (19, 19) * 0.5 - 4.75 = (4.75, 4.75).
Vector2 PlaceOf(int i) {
    return Vector2(i % 20, i / 20) * 0.5f - 4.75f;
}

// One picture of the scene is the frame in both; what lies between them is the engine's own work.
class Scene {
public:
    Scene() {
        Resources::SetFolders(Resources::ShippedFolders());
        Game::Settings settings;
        settings.headless = false;
        settings.width = settings.height = 400;  // small, since this machine may paint with its processor
        Window::Open(settings);
        auto* camera = NewObject("Camera")->AddComponent<Camera>();
        camera->Host()->SetPosition({0, 0, -10});
        // Shows 10 units on 400 pixels, thus 40 pixels to a unit. BareSdl reckons with the same
        // numbers, so a change here or to the window's size needs one there.
        camera->SetOrthographicSize(5);
        sprite = Load<Sprite>("Art/Board/TileRed");
        for (int i = 0; i < Count; i++) {
            SceneObject* object = NewObject("Tile");
            object->SetPosition({PlaceOf(i), 0});
            object->SetLocalScale(0.5f);
            object->AddComponent<SpriteRenderer>()->SetSprite(sprite);
        }
        // One picture ahead of the measuring keeps work that is done only once out of the loops.
        Draw();
    }
    static void Draw() {
        static Batches batches;
        // The batches live on from call to call, so the last picture has to be cleared out before
        // the next is gathered.
        batches.Clear();
        DrawCameras(batches);
        batches.Draw(Window::Renderer());
    }
    Sprite* sprite = nullptr;
};

// Made at the first call and never deleted. Both benchmarks share it, whichever of them runs
// first.
Scene& TheScene() {
    static auto& scene = *new Scene;
    return scene;
}

// SDL may only queue what it is told to draw. Reading a pixel back makes it finish, so the time
// holds the drawing too.
void Finish(SDL_Renderer* renderer) {
    Uint32 pixel;
    const SDL_Rect one{0, 0, 1, 1};
    SDL_RenderReadPixels(renderer, &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}

void BareSdl(benchmark::State& state) {
    // Has to come before the renderer is asked for, since making the scene opens the window.
    const Sprite::Frame frame = TheScene().sprite->Pieces().front();
    SDL_Renderer* renderer = Window::Renderer();
    SDL_Texture* texture = frame.texture->Ready();
    const Vector2 size(frame.texture->Width(), frame.texture->Height());
    // SDL wants places in a texture as shares from 0 to 1, not as pixels.
    const Vector2 low = frame.pixels.min / size, high = frame.pixels.Max() / size;
    for (auto _ : state) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        std::vector<SDL_Vertex> vertices;
        std::vector<int> indices;
        for (int i = 0; i < Count; i++) {
            // Adding 5 moves the origin to the window's corner, and 0.25 is half a tile. With a
            // piece that fills its tile, the first quad goes from (0, 0) to (20, 20) pixels.
            const Vector2 from = (PlaceOf(i) + 5.0f - 0.25f + frame.inside.min * 0.5f) * 40.0f;
            const Vector2 to = from + frame.inside.size * 20.0f;
            const SDL_Color white{255, 255, 255, 255};
            vertices.push_back({{from.x, from.y}, white, {low.x, low.y}});
            vertices.push_back({{to.x, from.y}, white, {high.x, low.y}});
            vertices.push_back({{to.x, to.y}, white, {high.x, high.y}});
            vertices.push_back({{from.x, to.y}, white, {low.x, high.y}});
            // Two triangles share corners 0 and 2; the second quad takes 4, 5, 6 and 4, 6, 7.
            for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
        }
        SDL_RenderGeometry(renderer, texture, vertices.data(), int(vertices.size()), indices.data(),
                           int(indices.size()));
        Finish(renderer);
    }
}
BENCHMARK(BareSdl)->Unit(benchmark::kMicrosecond);

void Engine400Sprites(benchmark::State& state) {
    // Called only to have the window and the sprites there, also when this benchmark runs alone.
    TheScene();
    SDL_Renderer* renderer = Window::Renderer();
    for (auto _ : state) {
        Scene::Draw();
        Finish(renderer);
    }
}
BENCHMARK(Engine400Sprites)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
