#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

class Canvas;
class Rect;

// What is seen of the interface: a picture or a text, drawn into the object's rectangle.
class Graphic : public Drawable {
public:
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    float Alpha() const { return colour.a; }
    void SetAlpha(float value) { colour.a = value; }
    // Multiplied with the colour when drawn: the look of a pressed button.
    void SetTint(Engine::Colour value) { tint = value; }
    // Whether it is a target for the pointer, and hides what lies behind it from the pointer.
    bool CatchesPointer() const { return catchesPointer; }
    void SetCatchesPointer(bool value) { catchesPointer = value; }

    Engine::Rect* Rect() const;
    Engine::Canvas* Canvas() const;
    // The size that it would take by itself; for a text, in lines of at most this width.
    virtual Vector2 PreferredSize(float /*width*/) const { return {0, 0}; }
    // Whether a point of its own space is on it.
    virtual bool IsHit(Vector2 local) const;
    // Where it stands among all that the camera sees.
    DrawPlace Place(const Camera& camera) const;

    bool IsSeenBy(const Camera& camera) const override;
    void Draw(DrawList& list) override;

protected:
    virtual void DrawInto(DrawList& list, const Area& area, Engine::Colour shown) = 0;

    Engine::Colour colour;
    bool catchesPointer = true;

private:
    struct Surroundings;
    Surroundings LookAround() const;
    DrawPlace PlaceIn(const Surroundings& around, const Camera& camera) const;

    Engine::Colour tint;

    BOOST_DESCRIBE_CLASS(Graphic, (Drawable), (), (colour, catchesPointer), ())
};

}  // namespace Engine
