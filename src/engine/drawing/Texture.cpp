#include "engine/drawing/Texture.h"

#include <SDL.h>
#include <SDL_image.h>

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

// Pictures that are drawn much smaller than they are would flicker: OpenGL then takes them from smaller copies. SDL has
// no word for it, so OpenGL is told directly; other renderers go without.
void MakeSmallerCopies(SDL_Renderer* renderer, SDL_Texture* texture) {
    constexpr unsigned texture2d = 0x0DE1, minFilter = 0x2801, maxLevel = 0x813D, lodBias = 0x8501;
    constexpr int linearMipmapLinear = 0x2703;
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer, &info) != 0 || std::string_view(info.name) != "opengl") return;
    const auto generate = reinterpret_cast<void (*)(unsigned)>(SDL_GL_GetProcAddress("glGenerateMipmap"));
    const auto set = reinterpret_cast<void (*)(unsigned, unsigned, int)>(SDL_GL_GetProcAddress("glTexParameteri"));
    const auto setReal =
        reinterpret_cast<void (*)(unsigned, unsigned, float)>(SDL_GL_GetProcAddress("glTexParameterf"));
    if (!generate || !set || !setReal || SDL_GL_BindTexture(texture, nullptr, nullptr) != 0) return;
    set(texture2d, maxLevel, 2);          // further down, neighbours in an atlas would run into each other
    setReal(texture2d, lodBias, -0.75f);  // down to about 0.6 of its size a picture stays as sharp as it is
    set(texture2d, minFilter, linearMipmapLinear);
    generate(texture2d);
    SDL_GL_UnbindTexture(texture);
}

int round = 0;
[[maybe_unused]] const bool releases = (Resources::AddReleaser(&Texture::UnloadUnused), true);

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

// What two scenes share stays; pictures that only graphics memory holds are never given up.
void Texture::UnloadUnused() {
    const std::set<Texture*> all = Loaded();
    for (Texture* texture : all) {
        const bool canReturn = !texture->file.empty() || !texture->pixels.empty();
        if (canReturn && texture->lastUse < round) texture->Unload();
    }
    round++;
}

void Texture::SetPixels(int newWidth, int newHeight, std::vector<std::uint8_t> rgba) {
    assert(rgba.size() == std::size_t(newWidth) * newHeight * 4);
    if (newWidth != width || newHeight != height) Unload();
    width = newWidth;
    height = newHeight;
    pixels = std::move(rgba);
    if (texture) SDL_UpdateTexture(texture, nullptr, pixels.data(), width * 4);
}

void Texture::SetPixels(int x, int y, int partWidth, int partHeight, const std::vector<std::uint8_t>& rgba) {
    assert(x >= 0 && y >= 0 && x + partWidth <= width && y + partHeight <= height);
    for (int row = 0; row < partHeight; row++) {
        std::copy_n(&rgba[std::size_t(row) * partWidth * 4], partWidth * 4,
                    &pixels[(std::size_t(y + row) * width + x) * 4]);
    }
    const SDL_Rect part{x, y, partWidth, partHeight};
    if (texture) SDL_UpdateTexture(texture, &part, rgba.data(), partWidth * 4);
}

void Texture::SetFile(std::string newFile, int newWidth, int newHeight) {
    Unload();
    file = std::move(newFile);
    width = newWidth;
    height = newHeight;
    broken = false;
}

SDL_Texture* Texture::Ready() {
    lastUse = round;
    if (texture || broken) return texture;
    SDL_Renderer* renderer = Window::Renderer();
    if (!renderer) return nullptr;
    if (!file.empty()) {
        texture = IMG_LoadTexture(renderer, file.c_str());
        if (texture) {
            SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
            SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
            MakeSmallerCopies(renderer, texture);
        }
    } else if (width > 0 && height > 0 && !pixels.empty()) {
        texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
        if (texture) {
            SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
            SDL_UpdateTexture(texture, nullptr, pixels.data(), width * 4);
        }
    }
    if (!texture) {
        broken = true;
        Log::Error("Picture cannot be drawn: " + (file.empty() ? Name() : file) + ": " + SDL_GetError());
        return nullptr;
    }
    Loaded().insert(this);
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
    texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height);
    if (!texture) {
        Log::Error(std::string("No texture to draw into: ") + SDL_GetError());
        width = 0;
        return nullptr;
    }
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    Loaded().insert(this);
    SDL_Texture* previous = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, texture);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    SDL_SetRenderTarget(renderer, previous);
    return texture;
}

}  // namespace Engine
