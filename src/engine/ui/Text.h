#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

class Font;

enum class HorizontalAlignment { Left, Centre, Right };
BOOST_DESCRIBE_ENUM(HorizontalAlignment, Left, Centre, Right)
enum class VerticalAlignment { Upper, Middle, Lower };
BOOST_DESCRIBE_ENUM(VerticalAlignment, Upper, Middle, Lower)

// Words of the interface, broken into lines within the object's rectangle. "<color=#RRGGBBAA>" and "</color>" colour a
// part of them.
class Text : public Graphic {
public:
    // "Text" in files.
    const std::string& Content() const { return content; }
    void SetContent(std::string value);
    Engine::Font* Font() const;
    void SetFont(Engine::Font* value);
    // The height of a line, in the canvas's reference pixels.
    float FontSize() const { return fontSize; }
    void SetFontSize(float value);
    HorizontalAlignment Alignment() const { return alignment; }
    void SetAlignment(HorizontalAlignment value);
    VerticalAlignment VerticalAlign() const { return verticalAlign; }
    void SetVerticalAlign(VerticalAlignment value);
    bool Wrap() const { return wrap; }
    void SetWrap(bool value);
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float value);
    // Makes the letters as large as the rectangle allows, from 1 up to the font size.
    bool BestFit() const { return bestFit; }
    void SetBestFit(bool value);
    // A clear colour means none.
    Engine::Colour ShadowColour() const { return shadowColour; }
    void SetShadowColour(Engine::Colour value) { shadowColour = value; }
    Vector2 ShadowOffset() const { return shadowOffset; }
    void SetShadowOffset(Vector2 value) { shadowOffset = value; }
    // How many letters are shown, from the first; the others keep their places. -1 shows all.
    int VisibleCharacters() const { return visibleCharacters; }
    void SetVisibleCharacters(int value) { visibleCharacters = value; }

    // Without marks for colours.
    int CharacterCount() const;
    int LineCount() const;
    // The size of letters in use, which differs from FontSize with best fit.
    float FittedFontSize() const;
    Vector2 PreferredSize(float width) const override;
    bool IsHit(Vector2 local) const override;

private:
    std::string content;
    Ref<Engine::Font> font;
    float fontSize = 40;
    HorizontalAlignment alignment = HorizontalAlignment::Centre;
    VerticalAlignment verticalAlign = VerticalAlignment::Middle;
    bool wrap = true;
    float lineSpacing = 1;
    bool bestFit = false;
    Engine::Colour shadowColour{0, 0, 0, 0};
    Vector2 shadowOffset{0, -3};
    int visibleCharacters = -1;

    BOOST_DESCRIBE_CLASS(Text, (Graphic),
                         (Content, SetContent, Font, SetFont, FontSize, SetFontSize, Alignment, SetAlignment,
                          VerticalAlign, SetVerticalAlign, Wrap, SetWrap, LineSpacing, SetLineSpacing, BestFit,
                          SetBestFit, ShadowColour, SetShadowColour, ShadowOffset, SetShadowOffset, VisibleCharacters,
                          SetVisibleCharacters),
                         (),
                         (content, font, fontSize, alignment, verticalAlign, wrap, lineSpacing, bestFit, shadowColour,
                          shadowOffset, visibleCharacters))
};

}  // namespace Engine
