#include "engine/drawing/Batches.h"

#include <cstring>

namespace Engine {

void Batches::Clear() {
    batches.clear();
    vertices.clear();
    indices.clear();
}

void Batches::Begin(SDL_Texture* texture, SDL_BlendMode mode, const SDL_Rect& part) {
    if (batches.empty() || batches.back().vertices > 0) batches.emplace_back();
    batches.back() = {texture, mode, part};
}

bool Batches::operator==(const Batches& other) const {
    const auto isSameBatch = [](const Batch& a, const Batch& b) {
        return a.texture == b.texture && a.mode == b.mode && SDL_RectEquals(&a.part, &b.part) &&
               a.vertices == b.vertices && a.indices == b.indices;
    };
    return std::ranges::equal(batches, other.batches, isSameBatch) && indices == other.indices &&
           std::memcmp(vertices.data(), other.vertices.data(), vertices.size() * sizeof(SDL_Vertex)) == 0;
}

void Batches::Draw(SDL_Renderer* renderer) const {
    const SDL_Vertex* vertex = vertices.data();
    const int* index = indices.data();
    const SDL_Rect* part = nullptr;
    for (const Batch& batch : batches) {
        if (!part || !SDL_RectEquals(part, &batch.part)) SDL_RenderSetClipRect(renderer, &batch.part);
        part = &batch.part;
        if (batch.texture) {
            SDL_SetTextureBlendMode(batch.texture, batch.mode);
        } else {
            SDL_SetRenderDrawBlendMode(renderer, batch.mode);
        }
        if (batch.indices > 0) {
            SDL_RenderGeometry(renderer, batch.texture, vertex, batch.vertices, index, batch.indices);
        }
        vertex += batch.vertices;
        index += batch.indices;
    }
    SDL_RenderSetClipRect(renderer, nullptr);
}

}  // namespace Engine
