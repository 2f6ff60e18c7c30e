#include "engine/drawing/Scissors.h"

namespace Engine {
namespace {

SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b, float t) {
    const auto mix = [t](Uint8 from, Uint8 to) { return Uint8(from + (to - from) * t + 0.5f); };
    return {
        {Lerp(a.position.x, b.position.x, t), Lerp(a.position.y, b.position.y, t)},
        {mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b), mix(a.color.a, b.color.a)},
        {Lerp(a.tex_coord.x, b.tex_coord.x, t), Lerp(a.tex_coord.y, b.tex_coord.y, t)}};
}

// By the line through two points.
void Split(const Scissors::Polygon& polygon, Vector2 from, Vector2 to, Scissors::Polygon& inside,
           Scissors::Polygon& outside) {
    inside.clear();
    outside.clear();
    const Vector2 along = to - from;
    const auto side = [&](const SDL_Vertex& vertex) {
        return along.x * (vertex.position.y - from.y) - along.y * (vertex.position.x - from.x);
    };
    for (std::size_t i = 0; i < polygon.size(); i++) {
        const SDL_Vertex& a = polygon[i];
        const SDL_Vertex& b = polygon[(i + 1) % polygon.size()];
        const float sideA = side(a), sideB = side(b);
        if (sideA >= 0) inside.push_back(a);
        if (sideA <= 0) outside.push_back(a);
        if ((sideA > 0 && sideB < 0) || (sideA < 0 && sideB > 0)) {
            inside.push_back(Between(a, b, sideA / (sideA - sideB)));
            outside.push_back(inside.back());
        }
    }
}

}  // namespace

Scissors::Polygon& Scissors::Polygons::Add() {
    if (count == all.size()) all.emplace_back();
    all[count].clear();
    return all[count++];
}

void Scissors::Cut(std::span<const Vector2> outline, bool keepsInside) {
    kept.Clear();
    for (Polygon& shape : table.All()) {
        for (std::size_t side = 0; side < outline.size() && shape.size() >= 3; side++) {
            Split(shape, outline[side], outline[(side + 1) % outline.size()], inside, outside);
            if (!keepsInside && outside.size() >= 3) kept.Add() = outside;
            std::swap(shape, inside);
        }
        if (keepsInside && shape.size() >= 3) kept.Add() = shape;
    }
    std::swap(table, kept);
}

}  // namespace Engine
