#pragma once

#include "engine/drawing/Font.h"
#include "engine/ui/Graphic.h"

namespace Engine {

BOOST_DEFINE_ENUM_CLASS(VerticalAlignment, Upper, Middle, Lower)

// Words of the interface, broken into lines within the object's rectangle. "<color=#RRGGBBAA>" and "</color>" colour a
// part of them.
class Text : public Graphic {
public:
    // "text" in files.
    const std::string& Content() const { return text; }
    void SetContent(std::string value);
    Engine::Font* Font() const { return font; }
    void SetFont(Engine::Font* value);
    // Of an em, in the canvas's reference pixels.
    float FontSize() const { return fontSize; }
    void SetFontSize(float value);
    TextAlignment Alignment() const { return alignment; }
    void SetAlignment(TextAlignment value) { alignment = value; }
    VerticalAlignment VerticalAlign() const { return verticalAlignment; }
    void SetVerticalAlign(VerticalAlignment value) { verticalAlignment = value; }
    bool Wrap() const { return wrap; }
    void SetWrap(bool value);
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float value);
    // Makes the letters as large as the rectangle allows, from 1 up to the font size.
    bool BestFit() const { return bestFit; }
    void SetBestFit(bool value) { bestFit = value; }
    // A clear colour means none.
    Engine::Colour ShadowColour() const { return shadowColour; }
    void SetShadowColour(Engine::Colour value) { shadowColour = value; }
    Vector2 ShadowOffset() const { return shadowOffset; }
    void SetShadowOffset(Vector2 value) { shadowOffset = value; }
    // How many letters are shown, from the first; the others keep their places. -1 shows all.
    int VisibleCharacters() const { return visibleCharacters; }
    void SetVisibleCharacters(int value) { visibleCharacters = value; }

    // Letters and spaces, without the marks for colours.
    int CharacterCount() const { return int(Layout().Letters().size()); }
    int LineCount() const { return Layout().LineCount(); }
    // The size in use, which is smaller than FontSize where best fit had to shrink it.
    float FittedFontSize() const { return Layout().Style().size; }

    Vector2 PreferredSize(float width) const override;

protected:
    void DrawInto(DrawList& list, const Area& area, Engine::Colour shown) override;

private:
    TextStyle StyleFor(float width) const;
    const TextLayout& Layout() const;

    std::string text;
    Ref<Engine::Font> font;  // none: the default one
    float fontSize = 40;
    TextAlignment alignment = TextAlignment::Centre;
    VerticalAlignment verticalAlignment = VerticalAlignment::Middle;
    bool wrap = true;
    float lineSpacing = 1;
    bool bestFit = false;
    Engine::Colour shadowColour{0, 0, 0, 0};
    Vector2 shadowOffset{0, -3};
    int visibleCharacters = -1;

    // The last layout, and what it was made for.
    mutable TextLayout layout;
    mutable std::string laidOutText;
    mutable TextStyle laidOutStyle;
    mutable Vector2 laidOutRoom{-1, -1};

    BOOST_DESCRIBE_CLASS(Text, (Graphic), (Content, SetContent), (),
                         (text, font, fontSize, alignment, verticalAlignment, wrap, lineSpacing, bestFit, shadowColour,
                          shadowOffset, visibleCharacters))
};

}  // namespace Engine
