#pragma once

#include "engine/drawing/Font.h"
#include "engine/drawing/Renderer.h"

namespace Engine {

// Text that stands in the world, centred on its object's position.
class WorldText : public Renderer {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string value) { text = std::move(value); }
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    float Size() const { return size; }  // of the font, in world units
    void SetSize(float value) { size = value; }
    Engine::Font* Font() const { return font; }
    void SetFont(Engine::Font* value) { font = value; }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    const TextLayout& Layout() const;

    std::string text;
    Ref<Engine::Font> font;
    float size = 0.4f;
    Engine::Colour colour;
    Engine::Colour shadow{0, 0, 0, 0};
    float wrapWidth = 0;
    TextAlignment alignment = TextAlignment::Centre;
    mutable TextLayout layout;
    mutable std::string laidOut;  // the text that the layout was made for

    BOOST_DESCRIBE_CLASS(WorldText, (Renderer), (), (), (text, font, size, colour, shadow, wrapWidth, alignment))
};

}  // namespace Engine
