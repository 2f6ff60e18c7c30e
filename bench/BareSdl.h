// Holds a frame of the game against SDL alone drawing the very same triangles. For one file of a program.
#pragma once

#include <SDL.h>
#include <dlfcn.h>

#include <ctime>
#include <vector>

#include "engine/Game.h"
#include "engine/drawing/Window.h"

// What was drawn in a frame.
struct Call {
    SDL_Texture* texture;
    SDL_BlendMode mode;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
};
inline std::vector<Call> calls;
inline bool isWatching = false;

using RenderGeometry = int (*)(SDL_Renderer*, SDL_Texture*, const SDL_Vertex*, int, const int*, int);
inline const auto renderGeometry = reinterpret_cast<RenderGeometry>(dlsym(RTLD_NEXT, "SDL_RenderGeometry"));

template <class Work>
double Measure(const Work& work) {
    const std::clock_t begin = std::clock();  // of the processor, since other programs may take the machine in between
    work();
    Uint32 pixel;  // waits until all is drawn
    const SDL_Rect one{0, 0, 1, 1};
    SDL_RenderReadPixels(Engine::Window::Renderer(), &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
    return 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC;
}

inline void DrawBare() {
    SDL_Renderer* renderer = Engine::Window::Renderer();
    SDL_RenderClear(renderer);
    for (const Call& call : calls) {
        if (call.texture) SDL_SetTextureBlendMode(call.texture, call.mode);
        renderGeometry(renderer, call.texture, call.vertices.data(), int(call.vertices.size()), call.indices.data(),
                       int(call.indices.size()));
    }
    SDL_RenderPresent(renderer);
}

// Plays one frame and remembers what it drew; gives its milliseconds.
inline double MeasureFrame() {
    calls.clear();
    Engine::Window::Refresh();  // also when nothing moves
    isWatching = true;
    const double milliseconds = Measure([] { Engine::Game::Frames(1); });
    isWatching = false;
    return milliseconds;
}

inline std::size_t Triangles() {
    std::size_t count = 0;
    for (const Call& call : calls) count += call.indices.size() / 3;
    return count;
}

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
