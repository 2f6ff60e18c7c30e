/*
 * Draws a sprite cut out by the alpha of a second texture. At each draw Compose puts the sprite's
 * pieces together in a texture of its own, multiplies that by the mask, and DrawInto adds the
 * result to the draw list. Nothing is added while the sprite or the mask is missing or not ready.
 */
#include "engine/ui/MaskedImage.h"

#include <SDL.h>

#include "engine/drawing/Window.h"
#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(MaskedImage)

namespace {

// The result is what is already there times the mask's alpha, for colour and alpha alike; the
// mask's own colour counts for nothing. An opaque pixel under a mask alpha of 0.25 ends with alpha
// 0.25.
const SDL_BlendMode KeepByAlpha =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);

// Rounds both edges and not the size, so that pieces that share an edge meet without a gap. From
// 10.4 with a size of 5.3 it runs from 10 to 16, 6 wide.
SDL_Rect Rounded(Vector2 corner, Vector2 size) {
    const glm::ivec2 from(glm::round(corner)), to(glm::round(corner + size));
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

}  // namespace

Vector2 MaskedImage::PreferredSize(float /*width*/) const {
    return sprite ? sprite->Size() : Vector2(0, 0);
}

void MaskedImage::DrawInto(DrawList& list, const Area& area, Engine::Colour shown) {
    if (sprite && mask && Compose()) list.AddTexture(composed, Host()->WorldMatrix(), area, shown);
}

bool MaskedImage::Compose() {
    const std::span<const Engine::Sprite::Frame> pieces = sprite->Pieces();
    if (pieces.empty()) return false;
    // The whole sprite's size in pixels follows from one piece: 50 pixels that cover 0.5 of the
    // width make it 100 wide.
    const Vector2 size = glm::round(pieces.front().pixels.size / pieces.front().inside.size);
    composed.SetSize(int(size.x), int(size.y));
    SDL_Texture *target = composed.Ready(), *strokes = mask->Ready();
    if (!target || !strokes) return false;

    SDL_Renderer* renderer = Window::Renderer();
    SDL_Texture* previous = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, target);
    // A clear ground keeps the places that no piece covers transparent, and removes the picture of
    // the last draw.
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    for (const Engine::Sprite::Frame& piece : pieces) {
        SDL_Texture* page = piece.texture->Ready();
        if (!page) continue;
        const SDL_Rect from = Rounded(piece.pixels.min, piece.pixels.size);
        // The sprite counts from the bottom and the target from the top. In a height of 100, a
        // piece from 0 to 0.25 starts at row 75.
        const SDL_Rect to = Rounded(Vector2(piece.inside.min.x, 1 - piece.inside.Max().y) * size, piece.pixels.size);
        SDL_SetTextureBlendMode(page, SDL_BLENDMODE_BLEND);
        SDL_RenderCopy(renderer, page, &from, &to);
    }
    SDL_SetTextureBlendMode(strokes, KeepByAlpha);
    SDL_RenderCopy(renderer, strokes, nullptr, nullptr);
    SDL_SetRenderTarget(renderer, previous);
    Window::Refresh();
    return true;
}

}  // namespace Engine
