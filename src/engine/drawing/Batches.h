#pragma once

#include <SDL.h>

#include <vector>

namespace Engine {

// What is drawn on one target, in the triangles that the graphics card is given: each batch of one texture, in the
// order in which they lie over one another. A frame whose batches are those of the last one need not be drawn again.
class Batches {
public:
    void Clear();
    // What is added from here on is drawn so, within this part of the target.
    void Begin(SDL_Texture* texture, SDL_BlendMode mode, const SDL_Rect& part);
    // Gives the vertex's number in its batch, for the triangles' corners.
    int AddVertex(const SDL_Vertex& vertex) {
        vertices.push_back(vertex);
        return batches.back().vertices++;
    }
    void AddCorner(int vertex) {
        indices.push_back(vertex);
        batches.back().indices++;
    }

    bool operator==(const Batches& other) const;
    void Draw(SDL_Renderer* renderer) const;

private:
    struct Batch {
        SDL_Texture* texture = nullptr;
        SDL_BlendMode mode = SDL_BLENDMODE_BLEND;
        SDL_Rect part{};
        int vertices = 0;
        int indices = 0;
    };
    std::vector<Batch> batches;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;  // counted from the batch's first vertex
};

}  // namespace Engine
