#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

// Shows a sprite at its object's place.
class SpriteRenderer : public Renderer {
public:
    Engine::Sprite* Sprite() const { return sprite; }
    void SetSprite(Engine::Sprite* value) { sprite = value; }
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    bool FlipX() const { return flipX; }
    void SetFlipX(bool value) { flipX = value; }
    // In world units; 0 keeps the picture's own size. Borders keep theirs.
    Vector2 Size() const { return size; }
    void SetSize(Vector2 value) { size = value; }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    Area Shape() const;  // in its own space

    Ref<Engine::Sprite> sprite;
    Engine::Colour colour;
    bool flipX = false;
    Vector2 size{0, 0};

    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Renderer), (), (), (sprite, colour, flipX, size))
};

}  // namespace Engine
