#pragma once

#include "engine/Component.h"

namespace Engine {

class Canvas;
class Rect;

// What is seen of the interface: a picture or a text, drawn into the object's rectangle.
class Graphic : public Component {
public:
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    float Alpha() const { return colour.a; }
    void SetAlpha(float value) { colour.a = value; }
    // Whether it is a target for the pointer, and hides what lies behind it from the pointer.
    bool CatchesPointer() const { return catchesPointer; }
    void SetCatchesPointer(bool value) { catchesPointer = value; }

    Engine::Rect* Rect() const;
    // Whether a point of its own space counts as on it.
    virtual bool IsHit(Vector2 local) const;
    // The size that it would take by itself.
    virtual Vector2 PreferredSize(float /*width*/) const { return {0, 0}; }

protected:
    Engine::Colour colour;
    bool catchesPointer = true;

private:
    BOOST_DESCRIBE_CLASS(Graphic, (Component), (Colour, SetColour, Alpha, SetAlpha, CatchesPointer, SetCatchesPointer),
                         (colour, catchesPointer), ())
};

}  // namespace Engine
