/*
 * Breaks a text into lines for its rectangle and draws it, with a shadow where one is set. Layout
 * keeps the last result and makes a new one when the text, the style or, with best fit, the room
 * differs. PreferredSize measures without that store, since a fitted rectangle asks it while its
 * own size is still being worked out.
 */
#include "engine/ui/Text.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/ui/Rect.h"

namespace Engine {

REGISTER_ENUM(VerticalAlignment)
REGISTER_CLASS(Text)

namespace {
// An equal value changes nothing. Any other makes all rectangles out of date, because one that
// fits its text, or a group around it, may get another size.
template <class T>
void Change(T& member, T value) {
    if (member == value) return;
    member = std::move(value);
    Rect::InvalidateAll();
}

// Less than this part of the widest line, and the last one looks forgotten.
constexpr float LeastEnd = 0.45f;

// In a centred line the first letter stands half the line's width left of 0, so minus twice its
// place is the width. A last line that starts at -40 is 80 wide; in a block of 200 that is less
// than 90, and so short.
bool HasShortEnd(const TextLayout& block) {
    if (block.LineCount() < 2 || block.Letters().empty()) return false;
    const float lastLine = block.Letters().back().pen.y;
    const auto first = std::ranges::find(block.Letters(), lastLine, [](const auto& letter) { return letter.pen.y; });
    return -2 * first->pen.x < LeastEnd * block.Size().x;  // it is centred
}

// The lines of a centred text end earlier where its last word would stand alone.
TextLayout LayOut(const std::string& text, TextStyle style) {
    TextLayout block(text, style);
    if (style.alignment != TextAlignment::Centre || style.wrapWidth <= 0) return block;
    // Each round wraps a little below the widest line, 200 becoming 199.8, so that a word has to
    // move down. It ends with the first layout whose last line is long enough. If that takes
    // another line or breaks a word, the first layout is kept.
    for (TextLayout next = block; HasShortEnd(next);) {
        style.wrapWidth = next.Size().x * 0.999f;
        next = TextLayout(text, style);
        if (next.LineCount() > block.LineCount() || next.BreaksWords()) break;
        if (!HasShortEnd(next)) return next;
    }
    return block;
}
}  // namespace

void Text::SetContent(std::string value) {
    Change(text, std::move(value));
}
void Text::SetFont(Engine::Font* value) {
    Change(font, Ref<Engine::Font>(value));
}
void Text::SetFontSize(float value) {
    Change(fontSize, value);
}
void Text::SetWrap(bool value) {
    Change(wrap, value);
}
void Text::SetLineSpacing(float value) {
    Change(lineSpacing, value);
}

TextStyle Text::StyleFor(float width) const {
    TextStyle style;
    style.font = font;
    style.size = fontSize;
    style.wrapWidth = wrap ? width : 0;
    style.alignment = alignment;
    style.lineSpacing = lineSpacing;
    return style;
}

const TextLayout& Text::Layout() const {
    const Vector2 room = Rect()->Size();
    const TextStyle style = StyleFor(room.x);
    const auto same = [](const TextStyle& a, const TextStyle& b) {
        return a.font == b.font && a.size == b.size && a.wrapWidth == b.wrapWidth && a.alignment == b.alignment &&
               a.lineSpacing == b.lineSpacing;
    };
    // Without best fit the height has no influence on the letters, and the width is already in the
    // style, so a change of height alone keeps the layout.
    const Vector2 fitted = bestFit ? room : Vector2(0, 0);
    if (laidOutRoom == fitted && laidOutText == text && same(laidOutStyle, style)) return layout;
    laidOutRoom = fitted;
    laidOutText = text;
    laidOutStyle = style;
    TextStyle used = style;
    // The shrunk size goes into a copy. The stored style stays the one asked for, or the
    // comparison above would fail at the next call.
    if (bestFit) used.size = Engine::BestFit(text, style, room);
    layout = LayOut(text, used);
    return layout;
}

Vector2 Text::PreferredSize(float width) const {
    return MeasureText(text, StyleFor(width));
}

void Text::DrawInto(DrawList& list, const Area& area, Engine::Colour shown) {
    const TextLayout& block = Layout();
    // The line that the letters are placed from: the left edge, the middle or the right edge.
    const float x = alignment == TextAlignment::Left     ? area.min.x
                    : alignment == TextAlignment::Centre ? area.Centre().x
                                                         : area.Max().x;
    // Below 0 when the text is taller than the rectangle; in the middle it then stands out equally
    // above and below. With 40 to spare it begins 20 below the top.
    const float spare = area.size.y - block.Size().y;
    const float y = area.Max().y - (verticalAlignment == VerticalAlignment::Upper    ? 0
                                    : verticalAlignment == VerticalAlignment::Middle ? spare / 2
                                                                                     : spare);
    const auto at = [&](Vector2 offset) {
        return glm::translate(Host()->WorldMatrix(), Vector3(Vector2(x, y) + offset, 0));
    };
    // Drawn first, so that the letters lie over it. It fades with the text: 0.5 of its own and 0.5
    // of the text give 0.25.
    if (shadowColour.a > 0) {
        list.AddText(block, at(shadowOffset), shadowColour.WithAlpha(shadowColour.a * shown.a), visibleCharacters,
                     false);
    }
    list.AddText(block, at({0, 0}), shown, visibleCharacters);
}

}  // namespace Engine
