#include "engine/drawing/Texture.h"

#include <SDL.h>

#include <set>

#include "engine/drawing/Window.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

REGISTER_CLASS(Engine::Texture)
REGISTER_CLASS(Engine::RenderTexture)

namespace Engine {
namespace {

// Textures that hold graphics memory; never freed, since the last ones go when the program ends.
std::set<Texture*>& Loaded() {
    static auto& loaded = *new std::set<Texture*>;
    return loaded;
}

}  // namespace

Texture::~Texture() {
    Unload();
}

void Texture::Unload() {
    if (!texture) return;
    SDL_DestroyTexture(texture);
    texture = nullptr;
    Loaded().erase(this);
}

void Texture::UnloadAll() {
    while (!Loaded().empty()) (*Loaded().begin())->Unload();
}

bool Texture::Create(int access) {
    texture = SDL_CreateTexture(Window::Renderer(), SDL_PIXELFORMAT_RGBA32, access, width, height);
    if (!texture) return false;
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    Loaded().insert(this);
    Window::Refresh();
    return true;
}

void Texture::SetPixels(int newWidth, int newHeight, std::vector<std::uint8_t> rgba) {
    assert(rgba.size() == std::size_t(newWidth) * newHeight * 4);
    if (newWidth != width || newHeight != height) Unload();
    width = newWidth;
    height = newHeight;
    pixels = std::move(rgba);
    if (texture) SDL_UpdateTexture(texture, nullptr, pixels.data(), width * 4);
    Window::Refresh();
}

void Texture::SetPixels(int x, int y, int partWidth, int partHeight, const std::vector<std::uint8_t>& rgba) {
    assert(x >= 0 && y >= 0 && x + partWidth <= width && y + partHeight <= height);
    for (int row = 0; row < partHeight; row++) {
        std::copy_n(&rgba[std::size_t(row) * partWidth * 4], partWidth * 4,
                    &pixels[(std::size_t(y + row) * width + x) * 4]);
    }
    const SDL_Rect part{x, y, partWidth, partHeight};
    if (texture) SDL_UpdateTexture(texture, &part, rgba.data(), partWidth * 4);
    Window::Refresh();
}

SDL_Texture* Texture::Ready() {
    if (texture || broken || !Window::Renderer()) return texture;
    broken = pixels.empty() || !Create(SDL_TEXTUREACCESS_STATIC);
    if (broken) {
        Log::Error("Picture cannot be drawn: " + Name() + ": " + SDL_GetError());
    } else {
        SDL_UpdateTexture(texture, nullptr, pixels.data(), width * 4);
    }
    return texture;
}

void RenderTexture::SetSize(int newWidth, int newHeight) {
    if (newWidth == width && newHeight == height) return;
    Unload();
    width = newWidth;
    height = newHeight;
}

void RenderTexture::Discard() {
    Unload();
}

SDL_Texture* RenderTexture::Ready() {
    if (texture || width <= 0 || height <= 0) return texture;
    SDL_Renderer* renderer = Window::Renderer();
    if (!renderer) return nullptr;
    if (!Create(SDL_TEXTUREACCESS_TARGET)) {
        Log::Error(std::string("No texture to draw into: ") + SDL_GetError());
        width = 0;
        return nullptr;
    }
    SDL_Texture* previous = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, texture);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    SDL_SetRenderTarget(renderer, previous);
    return texture;
}

}  // namespace Engine
