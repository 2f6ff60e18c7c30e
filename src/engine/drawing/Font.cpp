/*
 * Turns text into placed letters and letters into glyph pictures. TextLayout strips colour tags,
 * breaks lines and sets a pen position for each letter, using only metrics that Font reads at one
 * fixed size and hands out in ems. Pictures come separately from Font::GlyphOf, which draws a
 * letter at one of a few sizes and packs it into pages that all fonts share. FontFile holds the
 * open SDL_ttf fonts and the caches behind both; a Font without one answers with rough constants,
 * so layouts still work but show nothing.
 */
#include "engine/drawing/Font.h"

#include <SDL.h>
#include <SDL_ttf.h>

#include <unordered_map>

#include "engine/Game.h"
#include "engine/drawing/Texture.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/system/Utf8.h"

REGISTER_ENUM(Engine::TextAlignment)
REGISTER_CLASS(Engine::Font)

namespace Engine {
namespace {

constexpr int MeasureSize = 128;
constexpr int PageSize = 1024;

// Textures that the glyphs of all fonts share, filled row by row.
class GlyphPages {
public:
    // Copies the given part of a glyph into the newest page and reports where it lies there. Each
    // glyph takes two pixels more than its size, so neighbours never touch: one 30 wide at x = 1
    // puts the next at x = 33. Only the last page is filled; space left in earlier rows and pages
    // isn't used again. The surface must have four bytes a pixel.
    Texture* Add(SDL_Surface* glyph, SDL_Rect part, Area& pixels) {
        if (pages.empty() || x + part.w + 2 > PageSize) {
            x = 1;
            y += rowHeight;
            rowHeight = 0;
        }
        // Tested after the change of row, because that may just have moved y too far down for this
        // glyph.
        if (pages.empty() || y + part.h + 2 > PageSize) {
            // White with zero alpha: a sample between a glyph's edge and its surroundings fades
            // without turning dark.
            std::vector<std::uint8_t> clear(std::size_t(PageSize) * PageSize * 4, 255);
            for (std::size_t i = 3; i < clear.size(); i += 4) clear[i] = 0;
            pages.push_back(std::make_unique<Texture>());
            pages.back()->SetPixels(PageSize, PageSize, std::move(clear));
            x = y = 1;
            rowHeight = 0;
        }
        std::vector<std::uint8_t> rgba;
        rgba.reserve(std::size_t(part.w) * part.h * 4);
        for (int row = 0; row < part.h; row++) {
            // Row by row, since the surface's pitch may be wider than its pixels and the part is
            // only a cut-out of it.
            const auto* from = static_cast<const std::uint8_t*>(glyph->pixels) +
                               std::size_t(part.y + row) * glyph->pitch + std::size_t(part.x) * 4;
            rgba.insert(rgba.end(), from, from + std::size_t(part.w) * 4);
        }
        pages.back()->SetPixels(x, y, part.w, part.h, rgba);
        pixels = {{x, y}, {part.w, part.h}};
        x += part.w + 2;
        rowHeight = std::max(rowHeight, part.h + 2);
        return pages.back().get();
    }

private:
    std::vector<std::unique_ptr<Texture>> pages;
    int x = 1, y = 1, rowHeight = 0;
};

GlyphPages& Pages() {
    // Never deleted, so the texture pointers that glyphs hold stay valid until the program ends.
    static auto& pages = *new GlyphPages;
    return pages;
}

// Texts that grow and shrink use a few sizes of glyphs, not one for each step.
int DrawnSize(float pixels) {
    static constexpr int sizes[] = {12, 14, 16, 18, 20, 22, 24, 27, 30,  34,  38,
                                    42, 47, 52, 58, 64, 72, 80, 90, 100, 112, 128};
    // Two percent of enlargement is accepted before the next size is taken: 20.4 pixels still use
    // size 20 (20.4 * 0.98 = 19.99), 21 pixels use 22.
    for (const int size : sizes) {
        if (float(size) >= pixels * 0.98f) return size;
    }
    return pixels <= 180 ? 180 : 256;
}

// The smallest rectangle with something in it; none for a clear glyph.
bool FindVisible(const SDL_Surface* surface, SDL_Rect& part) {
    // The bounds start inside out, so right stays -1 when no pixel has any alpha.
    int left = surface->w, right = -1, top = surface->h, bottom = -1;
    for (int y = 0; y < surface->h; y++) {
        const auto* row = static_cast<const std::uint8_t*>(surface->pixels) + std::size_t(y) * surface->pitch;
        for (int x = 0; x < surface->w; x++) {
            if (row[x * 4 + 3] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    }
    if (right < 0) return false;
    // Both edges are inclusive, hence the + 1.
    part = {left, top, right - left + 1, bottom - top + 1};
    return true;
}

}  // namespace

// The open fonts of one file, by size, with what has been learned from them. Metrics are cached in
// ems and don't depend on a size; glyphs are cached for each drawn size. Font's const methods can
// fill these maps because they reach them through a pointer.
class FontFile {
public:
    explicit FontFile(std::string path) : path(std::move(path)) {}
    ~FontFile() {
        for (const auto& [size, font] : sizes) TTF_CloseFont(font);
    }

    // Opens a size on first use and keeps it until the destructor. A failure gives null and isn't
    // remembered, so the next call tries again.
    TTF_Font* At(int size) {
        const auto found = sizes.find(size);
        if (found != sizes.end()) return found->second;
        if (!TTF_WasInit()) TTF_Init();
        TTF_Font* font = TTF_OpenFont(path.c_str(), size);
        if (font) {
            // Hinting would bend outlines to the pixel grid differently at each size, and widths
            // measured at one size would no longer suit glyphs drawn at another.
            TTF_SetFontHinting(font, TTF_HINTING_NONE);
            sizes[size] = font;
        }
        return font;
    }

    std::string path;
    std::unordered_map<char32_t, float> advances;
    // The key holds the earlier letter in the upper 32 bits and the later one in the lower.
    std::unordered_map<std::uint64_t, float> kerning;
    // The key holds the size in the upper 32 bits and the letter in the lower. GlyphOf hands out
    // pointers into this map, which stay valid as it grows; erasing entries would break them.
    std::unordered_map<std::uint64_t, Font::Glyph> glyphs;

    static Object* Load(const std::string& path) {
        const std::string file = Resources::FileOf(path + ".ttf");
        if (file.empty()) return nullptr;
        auto loaded = std::make_unique<FontFile>(file);
        // Opening the measuring size here proves that the file is usable, and the metric methods
        // find it open later.
        if (!loaded->At(MeasureSize)) {
            Log::Error(file + ": " + TTF_GetError());
            return nullptr;
        }
        auto* font = new Font;
        font->file = std::move(loaded);
        return font;
    }

private:
    std::map<int, TTF_Font*> sizes;
};

namespace {
// Runs before main: the comma yields true, so that a call without a needed result can initialise a
// constant.
[[maybe_unused]] const bool loads = (Resources::AddLoader(ClassOf<Font>(), &FontFile::Load), true);
Ref<Font> defaultFont;
}  // namespace

Font::Font() = default;
Font::~Font() = default;

Font* Font::Default() {
    if (!defaultFont) defaultFont = Load<Font>("Fonts/Quicksand-Bold");
    if (!defaultFont) {
        Log::Error("The font Fonts/Quicksand-Bold is missing: texts cannot be seen");
        // An empty Font has no file: its metrics are constants and GlyphOf returns null.
        defaultFont = new Font;  // texts keep it beyond their scene
    }
    return defaultFont;
}

float Font::Ascent() const {
    return file ? float(TTF_FontAscent(file->At(MeasureSize))) / MeasureSize : 0.9f;
}
float Font::Descent() const {
    // SDL_ttf counts the descent as negative, below the base line; the sign is turned here.
    return file ? -float(TTF_FontDescent(file->At(MeasureSize))) / MeasureSize : 0.25f;
}
float Font::LineHeight() const {
    return file ? float(TTF_FontLineSkip(file->At(MeasureSize))) / MeasureSize : 1.2f;
}
bool Font::Has(char32_t letter) const {
    return file && TTF_GlyphIsProvided32(file->At(MeasureSize), letter);
}

// Asks SDL_ttf once for each letter: 64 pixels at the measuring size of 128 become 0.5 em. A
// letter without metrics is remembered with 0.
float Font::Advance(char32_t letter) const {
    if (!file) return 0.55f;
    const auto [known, isNew] = file->advances.try_emplace(letter, 0.0f);
    if (isNew) {
        int advance = 0;
        TTF_GlyphMetrics32(file->At(MeasureSize), letter, nullptr, nullptr, nullptr, nullptr, &advance);
        known->second = float(advance) / MeasureSize;
    }
    return known->second;
}

float Font::Kerning(char32_t before, char32_t letter) const {
    // Zero stands for no letter before, as at the start of a line.
    if (!file || !before) return 0;
    const auto [known, isNew] = file->kerning.try_emplace(std::uint64_t(before) << 32 | letter, 0.0f);
    if (isNew) {
        known->second = float(TTF_GetFontKerningSizeGlyphs32(file->At(MeasureSize), before, letter)) / MeasureSize;
    }
    return known->second;
}

const Font::Glyph* Font::GlyphOf(char32_t letter, float pixels) const {
    if (!file || letter < U' ') return nullptr;  // the end of a line is no letter
    const int size = DrawnSize(pixels);
    // The entry is made before drawing, so a clear or failed glyph is remembered by its null
    // texture and not drawn again each time.
    const auto [known, isNew] = file->glyphs.try_emplace(std::uint64_t(size) << 32 | letter);
    Glyph& glyph = known->second;
    if (!isNew) return glyph.texture ? &glyph : nullptr;
    TTF_Font* font = file->At(size);
    SDL_Surface* drawn = font ? TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255}) : nullptr;
    // RGBA32 means the byte order red, green, blue, alpha on every platform, which FindVisible and
    // GlyphPages::Add count on.
    SDL_Surface* surface = drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(drawn);
    if (!surface) return nullptr;
    int left = 0, top = 0;
    TTF_GlyphMetrics32(font, letter, &left, nullptr, nullptr, &top, nullptr);
    SDL_Rect part;
    if (FindVisible(surface, part)) {
        glyph.texture = Pages().Add(surface, part, glyph.pixels);
        const float em = float(size);
        // The visible part's top lies at the glyph's highest point above the base line, so its
        // lower edge is top minus height. At size 64 with top 30 and height 44 that is -14 / 64,
        // about -0.22 em, as for a letter that hangs below the line.
        glyph.place = {Vector2(left, top - part.h) / em, Vector2(part.w, part.h) / em};
    }
    SDL_FreeSurface(surface);
    return glyph.texture ? &glyph : nullptr;
}

namespace {

bool IsSpace(char32_t letter) {
    return letter == U' ' || letter == U'\t';
}

// At "<color=...>" or "</color>": how long it is, and the colour it switches to.
std::size_t ReadTag(std::u32string_view text, std::vector<Colour>& colours, std::vector<int>& open) {
    static constexpr std::u32string_view begin = U"<color=", end = U"</color>";
    if (text.starts_with(end)) {
        // Falls back to the colour around it. An end tag with nothing open is swallowed all the
        // same.
        if (!open.empty()) open.pop_back();
        return end.size();
    }
    if (!text.starts_with(begin)) return 0;
    const std::size_t close = text.find(U'>');
    // A tag that is never closed counts as 0 characters, so the caller keeps its "<" as an
    // ordinary letter.
    if (close == std::u32string_view::npos) return 0;
    std::string value = ToUtf8(text.substr(begin.size(), close - begin.size()));
    std::erase(value, '"');
    // The index is taken before the colour is added, so it points at the new one. Colours stay in
    // the list after their end tag because letters refer to them by index.
    open.push_back(int(colours.size()));
    colours.push_back(Colour::FromHex(value));
    return close + 1;
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& givenStyle) : style(givenStyle) {
    if (!style.font) style.font = Font::Default();
    const Font& font = *style.font;
    const std::u32string all = FromUtf8(text);

    std::vector<int> open;
    for (std::size_t i = 0; i < all.size();) {
        if (all[i] == U'<' && style.tags) {
            if (const std::size_t length = ReadTag(std::u32string_view(all).substr(i), colours, open)) {
                i += length;
                continue;
            }
        }
        // Carriage returns are dropped, so "\r\n" ends one line and not two.
        if (all[i] != U'\r') letters.push_back({all[i], {0, 0}, open.empty() ? -1 : open.back()});
        i++;
    }

    const float lineHeight = font.LineHeight() * style.size * style.lineSpacing;
    // A hair of tolerance, so that a text fits into the width that was measured for it.
    const float room = style.wrapWidth > 0 ? style.wrapWidth * 1.0001f : INFINITY;
    std::size_t lineStart = 0;
    // Closes the line from lineStart up to end, and moves its letters from bare x positions to
    // their final place. Blanks at its end don't count in its width, so they don't push centred or
    // right-aligned text aside. With ascent 0.9, line height 1.2 and size 32, the first base line
    // lies at -28.8 and the second at -67.2.
    const auto endLine = [&](std::size_t end) {
        float width = 0;
        for (std::size_t i = end; i > lineStart; i--) {
            const Letter& letter = letters[i - 1];
            if (IsSpace(letter.letter) || letter.letter == U'\n') continue;
            width = letter.pen.x + font.Advance(letter.letter) * style.size;
            break;
        }
        const float shift = style.alignment == TextAlignment::Left    ? 0
                            : style.alignment == TextAlignment::Right ? -width
                                                                      : -width / 2;
        const float base = -font.Ascent() * style.size - lineHeight * float(lines);
        for (std::size_t i = lineStart; i < end; i++) letters[i].pen += Vector2(shift, base);
        size.x = std::max(size.x, width);
        lines++;
        lineStart = end;
    };

    float pen = 0;
    std::size_t wordStart = 0;  // where the line can be broken
    char32_t before = 0;
    for (std::size_t i = 0; i < letters.size(); i++) {
        Letter& letter = letters[i];
        if (letter.letter == U'\n') {
            // The line break is kept as a letter of the line that it ends.
            letter.pen.x = pen;
            endLine(i + 1);
            pen = 0;
            before = 0;
            wordStart = i + 1;
            continue;
        }
        pen += font.Kerning(before, letter.letter) * style.size;
        const float advance = font.Advance(letter.letter) * style.size;
        // Blanks may hang over the edge and never start a new line. A line takes at least one
        // letter, however narrow it is, or the loop would make empty lines.
        if (!IsSpace(letter.letter) && pen + advance > room && i > lineStart) {
            // The whole word moves down; one that is wider than a line is cut.
            if (wordStart <= lineStart) {
                // No break point lies within this line, so it is cut right before this letter.
                wordStart = i;
                breaksWords = true;
            }
            // How far the unfinished word goes back to the left. If it began at 90 and the pen is
            // at 130, it starts the new line at 0 and the pen goes on at 40.
            const float moved = wordStart < i ? letters[wordStart].pen.x : pen;
            endLine(wordStart);
            // endLine has shifted only the letters before wordStart, so these still have their
            // bare positions.
            for (std::size_t j = wordStart; j < i; j++) letters[j].pen.x -= moved;
            pen -= moved;
        }
        letter.pen.x = pen;
        pen += advance;
        before = letter.letter;
        // A break is possible after a blank or a hyphen, which itself stays on the upper line.
        if (IsSpace(letter.letter) || letter.letter == U'-') wordStart = i + 1;
    }
    // Closes what is left. An empty text still gets one line, and so does the emptiness after a
    // final line break; letters.back() is reached only when some line, and so some letter, exists.
    if (lineStart < letters.size() || lines == 0 || letters.back().letter == U'\n') endLine(letters.size());
    // Line spacing counts between base lines only; the outer edges are one ascent and one descent.
    size.y = lineHeight * float(lines - 1) + (font.Ascent() + font.Descent()) * style.size;
}

Vector2 MeasureText(std::string_view text, const TextStyle& style) {
    return TextLayout(text, style).Size();
}

float BestFit(std::string_view text, TextStyle style, Vector2 box) {
    const auto fits = [&](float size) {
        style.size = size;
        const TextLayout layout(text, style);
        return !layout.BreaksWords() && layout.Size().x <= box.x * 1.0001f && layout.Size().y <= box.y * 1.0001f;
    };
    // A text that wraps does so at the box's width; one that doesn't keeps its lines whole.
    if (style.wrapWidth > 0) style.wrapWidth = box.x;
    if (fits(style.size)) return style.size;
    // Halves the range, taking it that smaller sizes fit if a larger one does. From 32, where 20
    // is the best, it tries 16, 24, 20, 22 and 21. This must be read before the search, since each
    // trial overwrites style.size.
    int low = 1, high = int(std::ceil(style.size));  // low fits, or is the least; high doesn't
    while (high - low > 1) {
        const int middle = (low + high) / 2;
        (fits(float(middle)) ? low : high) = middle;
    }
    return float(low);
}

}  // namespace Engine
