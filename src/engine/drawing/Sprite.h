#pragma once

#include <span>

#include "engine/drawing/Texture.h"

namespace Engine {

class Atlas;

// A picture from an atlas: Load<Sprite>("Art/Board/TileRed"). All measures are in reference pixels, so that they don't
// depend on the size at which the picture was rendered for this screen.
class Sprite : public Asset {
public:
    // One unit of the world is one cell of the board.
    static constexpr float PixelsPerUnit = 128;

    // Edges that keep their size when the picture is stretched.
    struct Edges {
        float left = 0, bottom = 0, right = 0, top = 0;
    };
    // Where a piece of the picture lies in a texture. The build cuts clear edges off, and large pictures apart.
    struct Frame {
        Texture* texture = nullptr;
        Area pixels;  // in the texture, from its upper left
        Area inside;  // its place in the whole picture, as fractions from the lower left
    };

    // A picture made by code: the whole texture.
    static Sprite* Make(Texture* texture, Vector2 pivot = {0.5f, 0.5f});

    Vector2 Size() const { return size; }
    Vector2 WorldSize() const { return size / PixelsPerUnit; }
    // The point that stands at the object's position, as fractions from the lower left.
    Vector2 Pivot() const { return pivot; }
    const Edges& Border() const { return border; }
    bool HasBorder() const;
    // In the rendering that suits the screen; nearly always there is one.
    std::span<const Frame> Pieces() const;
    // In the one that suits a zoom, given as screen pixels for a reference pixel. The small one serves while the large
    // one is on its way.
    std::span<const Frame> PiecesAt(float magnification) const;
    // How opaque it is at a point, given as fractions from the lower left.
    float AlphaAt(Vector2 point) const;

private:
    friend class Atlas;
    Vector2 size{0, 0};
    Vector2 pivot{0.5f, 0.5f};
    Edges border;
    std::vector<Frame> small, large;
    std::shared_ptr<const Atlas> atlas;  // none for one made by code

    BOOST_DESCRIBE_CLASS(Sprite, (Asset), (), (), ())
};

}  // namespace Engine
