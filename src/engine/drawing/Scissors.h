#pragma once

#include <SDL_render.h>

#include <span>
#include <vector>

#include "engine/Math.h"

namespace Engine {

// Cuts flat shapes, as masks do with what lies behind them and the edges of a picture's pieces with a fill. The shapes
// lie on the table until the next ones are put there.
class Scissors {
public:
    using Polygon = std::vector<SDL_Vertex>;  // convex

    void ClearTable() { table.Clear(); }
    Polygon& AddShape() { return table.Add(); }
    std::span<const Polygon> Shapes() { return table.All(); }

    // The outline is convex too, and turns the same way as the screen's axes: from x to y.
    void KeepInside(std::span<const Vector2> outline) { Cut(outline, true); }
    void KeepOutside(std::span<const Vector2> outline) { Cut(outline, false); }

private:
    // Its polygons keep their memory when it is cleared.
    class Polygons {
    public:
        void Clear() { count = 0; }
        Polygon& Add();
        std::span<Polygon> All() { return {all.data(), count}; }

    private:
        std::vector<Polygon> all;
        std::size_t count = 0;
    };

    void Cut(std::span<const Vector2> outline, bool keepsInside);

    Polygons table, kept;
    Polygon inside, outside;
};

}  // namespace Engine
