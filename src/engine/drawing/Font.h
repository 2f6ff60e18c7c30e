#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/content/Resources.h"

namespace Engine {

class Texture;
class FontFile;

// A typeface: Load<Font>("Fonts/Quicksand-Bold"). Text is measured at one size and scaled from there, so that its lines
// break alike in every window; glyphs are drawn once for each size in use, into a texture that all texts share.
class Font : public Asset {
public:
    // Where a glyph's picture lies, in its texture and relative to the pen, for the size at which it was drawn.
    struct Glyph {
        Texture* texture = nullptr;
        Area pixels;  // in the texture, from its upper left
        Area place;   // relative to the pen on the base line, in ems
    };

    static Font* Default();

    Font();
    ~Font() override;

    // In ems, the measure of the text's size.
    float Ascent() const;
    float Descent() const;  // below the base line, positive
    float LineHeight() const;
    float Advance(char32_t letter) const;
    float Kerning(char32_t before, char32_t letter) const;
    bool Has(char32_t letter) const;

    // Drawn at about so many pixels an em; none for a clear letter.
    const Glyph* GlyphOf(char32_t letter, float pixels) const;

private:
    friend class FontFile;
    std::unique_ptr<FontFile> file;

    BOOST_DESCRIBE_CLASS(Font, (Asset), (), (), ())
};

enum class TextAlignment { Left, Centre, Right };

struct TextStyle {
    const Font* font = nullptr;  // none: the default one
    float size = 32;             // of an em, in the units that the layout is wanted in
    float wrapWidth = 0;         // 0: lines end only where the text says so
    TextAlignment alignment = TextAlignment::Left;
    float lineSpacing = 1;
    bool tags = true;  // understand <color=#RRGGBBAA>...</color>
};

// A text with a place for each of its letters. The origin is the upper left of its block, or the upper middle or right
// when it is aligned so; y runs up, so that lines go down from 0.
class TextLayout {
public:
    struct Letter {
        char32_t letter = 0;
        Vector2 pen{0, 0};  // on the base line
        int colour = -1;    // which of the colours in the text; -1: the text's own
    };

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style);

    const std::vector<Letter>& Letters() const { return letters; }  // what can be seen or typed, in order
    const std::vector<Colour>& Colours() const { return colours; }
    const TextStyle& Style() const { return style; }
    Vector2 Size() const { return size; }
    int LineCount() const { return lines; }
    bool BreaksWords() const { return breaksWords; }  // some word is wider than a line

private:
    TextStyle style;
    std::vector<Letter> letters;
    std::vector<Colour> colours;
    Vector2 size{0, 0};
    int lines = 0;
    bool breaksWords = false;
};

Vector2 MeasureText(std::string_view text, const TextStyle& style);
// The largest whole size up to the style's own at which the text fits into the box; at least 1.
float BestFit(std::string_view text, TextStyle style, Vector2 box);

BOOST_DESCRIBE_ENUM(TextAlignment, Left, Centre, Right)

}  // namespace Engine
