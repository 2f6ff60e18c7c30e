/*
 * Builds the controls on Dear ImGui, but lays out and paints most of them itself. A laid-out
 * control measures its text, finds its place with NextArea, notes itself under a unique name,
 * submits an item that takes up the room, and then paints plate and text over it. Controls with an
 * area of their own skip the layout and share one window that spans the screen. Flow and tint are
 * shared by the whole file; they are swapped for the time of a body and put back afterwards. All
 * of it has to run between the library's NewFrame and Render, as it does within OnDebugDraw.
 */
#include "engine/debug/DebugUI.h"

#include <imgui.h>
#include <imgui_internal.h>

#include "engine/debug/DebugPass.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"

namespace Engine::DebugUI {
namespace {

constexpr ImGuiWindowFlags plainWindow = ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_NoResize |
                                         ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoNav |
                                         ImGuiWindowFlags_NoFocusOnAppearing;

// RowBegins keeps a row's first control from joining the line above; NextArea then turns it into
// RowGoesOn.
enum class Flow { Down, RowBegins, RowGoesOn };
Flow flow = Flow::Down;
std::optional<Colour> tint;
// Not cleared on release: ScrollByDragging compares it with the item that is active at that
// moment.
ImGuiID heldSlider = 0;

// The library wants everything closed that was opened, also when a body throws.
template <class F>
class Finally {
public:
    explicit Finally(F close) : close(close) {}
    ~Finally() { close(); }
    // A copy would close the same thing twice.
    Finally(const Finally&) = delete;
    Finally& operator=(const Finally&) = delete;

private:
    F close;
};

ImVec2 Im(Vector2 vector) {
    return {vector.x, vector.y};
}
Vector2 Ours(ImVec2 vector) {
    return {vector.x, vector.y};
}
ImU32 Im(Colour colour) {
    return ImGui::ColorConvertFloat4ToU32({colour.r, colour.g, colour.b, colour.a});
}

// Asked for each time, because the style is scaled anew when the line height changes.
Vector2 Padding() {
    return Ours(ImGui::GetStyle().FramePadding);
}

void RunIn(Flow inner, const Body& body) {
    // The exchange happens while the lambda is made, before the body runs. A Column inside a Row
    // thus runs downwards, and the row goes on after it.
    const Finally restore([outer = std::exchange(flow, inner)] { flow = outer; });
    body();
}

void OnWholeScreen(const Body& body) {
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(Im(Screen::Size()));
    // Beginning the same name again in a frame adds to the same window. It stays behind the scroll
    // areas even when clicked, because of NoBringToFrontOnFocus.
    ImGui::Begin("##Screen", nullptr,
                 plainWindow | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoBringToFrontOnFocus |
                     ImGuiWindowFlags_NoScrollbar | ImGuiWindowFlags_NoScrollWithMouse);
    const Finally end(ImGui::End);
    body();
}

Vector2 Measure(std::string_view text, float size, float wrapAt) {
    // A wrapAt of 0 means no wrapping.
    return Ours(ImGui::GetFont()->CalcTextSizeA(size, FLT_MAX, wrapAt, text.data(), text.data() + text.size()));
}

// Moves on to where the next control stands. It fills its line unless it is in a row.
Area NextArea(const std::string& text, Vector2 margins, Vector2 least = {0, 0}) {
    const float line = ImGui::GetContentRegionAvail().x;
    // At least 1, since 0 would switch the wrapping off.
    const float wrapAt = std::max(line - margins.x, 1.0f);
    Vector2 size = glm::max(Measure(text, ImGui::GetFontSize(), wrapAt) + margins, least);
    // In a row a control is as wide as its text and margins plus one pixel, but no wider than the
    // line: 58 and 12 give 71.
    size.x = flow == Flow::Down ? line : std::min(size.x + 1, line);
    const float lineEnd = ImGui::GetCursorScreenPos().x + line;
    const float besideEnd = ImGui::GetItemRectMax().x + ImGui::GetStyle().ItemSpacing.x + size.x;
    // If the line ends at 210 and the last control at 100, a spacing of 4 and a width of 71 reach
    // 175, so it stands beside. After a control ending at 140 it would reach 215, and it goes to
    // the next line.
    if (flow == Flow::RowGoesOn && besideEnd <= lineEnd) ImGui::SameLine();
    if (flow == Flow::RowBegins) flow = Flow::RowGoesOn;
    // The cursor is read only now, because SameLine moves it.
    return {Ours(ImGui::GetCursorScreenPos()), glm::max(size, Vector2(1, 1))};
}

// Sliders and text fields have no width of their own: they take what is left of the line.
Area NextFieldArea() {
    // The least width only decides whether the field still fits beside its neighbour; the next
    // line replaces it with all the room left.
    Area area = NextArea("", {0, 0}, {LineHeight() * 4, ImGui::GetFrameHeight()});
    area.size.x = ImGui::GetContentRegionAvail().x;
    ImGui::SetNextItemWidth(area.size.x);
    return area;
}

// What tells a control from all others, from frame to frame.
std::string Identify(const std::string& text, Area area) {
    // The library does not display what follows "##". The count keeps equal texts apart: two "Win"
    // buttons become "##Win/0" and "##Win/1". Labels and boxes call this just to be listed in
    // Shown.
    return "##" + text + "/" + std::to_string(DebugPass::Note({text, area, tint}));
}

// Text in a laid-out control is wrapped; with a wrapAt of 0 it may stand out of its area.
void Write(const std::string& text, Area area, const TextStyle& style, float wrapAt) {
    using enum TextStyle::Anchor;
    if (text.empty()) return;
    const float size = style.size > 0 ? style.size : ImGui::GetFontSize();
    const Vector2 extent = Measure(text, size, wrapAt);
    // The part of the free room that goes before the text. In an area of 100 by 30, a text of 40
    // by 10 is moved by 30, 10 for Centre and by 60, 0 for UpperRight.
    const Vector2 share{style.anchor == UpperLeft    ? 0
                        : style.anchor == UpperRight ? 1
                                                     : 0.5f,
                        style.anchor == Centre ? 0.5f : 0};
    // Whole pixels, so that the letters are not blurred.
    const Vector2 corner = glm::floor(area.min + (area.size - extent) * share);
    ImDrawList* list = ImGui::GetWindowDrawList();
    const auto strike = [&](Vector2 offset, Colour colour) {
        list->AddText(nullptr, size, Im(corner + offset), Im(colour), text.data(), text.data() + text.size(), wrapAt);
    };
    // Remembered before the first strike, so that the italic loop below also leans the shadow and
    // the bold copy, but nothing drawn earlier.
    const int first = list->VtxBuffer.Size;
    // The shadow comes first, so that the text lies on top. A text with a colour of its own gets
    // none.
    if (!style.colour) {
        for (const Vector2 offset : {Vector2(1, 1), Vector2(-1, 1), Vector2(0, -1)}) strike(offset, {0, 0, 0, 0.7f});
    }
    strike({0, 0}, style.colour.value_or(Colour()));
    if (style.bold) strike({0.6f, 0}, style.colour.value_or(Colour()));
    // Each letter leans about its own foot.
    for (int i = first; style.italic && i + 3 < list->VtxBuffer.Size; i += 4) {
        // A letter is four vertices, the upper two first. Those move right by a fifth of the
        // height: 4 pixels for a letter 20 high.
        ImDrawVert* quad = &list->VtxBuffer[i];
        const float lean = (quad[2].pos.y - quad[0].pos.y) * 0.2f;
        quad[0].pos.x += lean;
        quad[1].pos.x += lean;
    }
}

void Plate(Area area, ImU32 colour) {
    ImGui::GetWindowDrawList()->AddRectFilled(Im(area.min), Im(area.Max()), colour, ImGui::GetStyle().FrameRounding);
}

// Darker than the tint itself, so that white text can be read on it.
ImU32 Face(ImU32 plain) {
    return tint ? Im(*tint * Colour{0.55f, 0.55f, 0.55f, 1}) : plain;
}
constexpr ImU32 boxFace = IM_COL32(52, 52, 60, 220);

bool Clickable(const std::string& text, Area area) {
    // Needed for controls with a given area, which have not been through NextArea.
    ImGui::SetCursorScreenPos(Im(area.min));
    // The library refuses a button without width or height, hence the least size of one pixel.
    return ImGui::InvisibleButton(Identify(text, area).c_str(), Im(glm::max(area.size, Vector2(1, 1))));
}

void ShineUnderPointer(Area area) {
    // Asks about the item submitted last, so it has to follow Clickable with no other item
    // between.
    if (ImGui::IsItemHovered()) Plate(area, IM_COL32(255, 255, 255, ImGui::IsItemActive() ? 80 : 30));
}

// A finger scrolls by dragging anything but a slider; the button on which it began is not clicked then.
void ScrollByDragging() {
    ImGuiWindow* window = ImGui::GetCurrentWindow();
    const ImGuiID held = ImGui::GetActiveID();
    // Nothing to scroll when everything fits. A movement shorter than a line's height still counts
    // as a click.
    if (window->ScrollMax.y <= 0 || !ImGui::IsMouseDragging(0, LineHeight())) return;
    // The drag must have begun inside this window, and not on a slider, which needs the movement
    // itself.
    if (!window->InnerRect.Contains(ImGui::GetIO().MouseClickedPos[0]) || (held && held == heldSlider)) return;
    // With no active item left, the button under the finger reports no click on release.
    ImGui::ClearActiveID();
    // The content follows the finger: 10 pixels upwards is a delta of -10 and scrolls 10 further
    // down.
    ImGui::SetScrollY(window->Scroll.y - ImGui::GetIO().MouseDelta.y);
}

}  // namespace

float LineHeight() {
    // A fortieth of the shorter side, but at least 13: a screen of 1080 by 1920 gives 27, one of
    // 400 by 800 gives 13.
    return std::round(std::max(std::min(Screen::Size().x, Screen::Size().y) / 40, 13.0f));
}

void ScrollArea(const std::string& name, Area area, const Body& body) {
    ImGui::SetNextWindowPos(Im(area.min));
    // Least and greatest width are the same, so only the height adapts to the content, up to that
    // of the area.
    ImGui::SetNextWindowSizeConstraints({area.size.x, 0}, Im(area.size));
    ImGui::Begin(name.c_str(), nullptr, plainWindow | ImGuiWindowFlags_AlwaysAutoResize);
    const Finally end(ImGui::End);
    // The window's real size, not the area asked for: presses below a short list go to the game.
    DebugPass::CatchPointerIn({area.min, Ours(ImGui::GetWindowSize())});
    ScrollByDragging();
    RunIn(Flow::Down, body);
}

void Row(const Body& body) {
    RunIn(Flow::RowBegins, body);
}

void Column(const Body& body) {
    ImGui::Separator();
    RunIn(Flow::Down, body);
}

void Columns(std::initializer_list<Body> bodies) {
    const std::string id = Identify("Columns", {});
    // When the table is out of view the bodies do not run, and EndTable must not be called; so
    // this return stands before the Finally.
    if (!ImGui::BeginTable(id.c_str(), int(bodies.size()), ImGuiTableFlags_SizingStretchSame)) return;
    const Finally end(ImGui::EndTable);
    for (const Body& body : bodies) {
        ImGui::TableNextColumn();
        RunIn(Flow::Down, body);
    }
}

void Space(float height) {
    // The library adds its spacing above and below the item, so both are taken off: with a spacing
    // of 4, a height of 20 leaves 12.
    ImGui::Dummy({0, std::max(height - ImGui::GetStyle().ItemSpacing.y * 2, 0.0f)});
}

void Tinted(Colour colour, const Body& body) {
    const Finally restore([outer = std::exchange(tint, colour)] { tint = outer; });
    body();
}

void Label(const std::string& text) {
    const Vector2 margin{0, Padding().y};
    const Area area = NextArea(text, margin * 2.0f);
    Identify(text, area);
    // Reserves the room in the layout; what Write paints takes up none.
    ImGui::Dummy(Im(area.size));
    Write(text, {area.min + margin, area.size}, {.anchor = TextStyle::Anchor::UpperLeft}, area.size.x);
}

void Box(const std::string& text, const TextStyle& style) {
    const Area area = NextArea(text, Padding() * 2.0f);
    Identify(text, area);
    ImGui::Dummy(Im(area.size));
    if (style.framed) Plate(area, Face(boxFace));
    const Area inner{area.min + Padding(), area.size - Padding() * 2.0f};
    Write(text, inner, style, inner.size.x);
}

bool Button(const std::string& text, Vector2 leastSize) {
    const Area area = NextArea(text, Padding() * 2.0f, leastSize);
    // Comes before the painting, since ShineUnderPointer needs the item. Plate, shine and text
    // then lie over each other in this order.
    const bool clicked = Clickable(text, area);
    Plate(area, Face(ImGui::GetColorU32(ImGuiCol_Button)));
    ShineUnderPointer(area);
    Write(text, area, {}, area.size.x - Padding().x * 2);
    return clicked;
}

bool Toggle(const std::string& text, bool& value) {
    const float side = ImGui::GetFrameHeight();
    // Leaves room for the square at the left: with a side of 30 and a padding of 6, the text
    // begins 36 to the right and 6 down.
    const Vector2 indent = Padding() + Vector2(side, 0);
    const Area area = NextArea(text, {indent.x, indent.y * 2}, {0, side});
    const bool clicked = Clickable(text, area);
    // Flipped before the mark is drawn, so the new state shows in the same frame.
    if (clicked) value = !value;
    Plate({area.min, {side, side}}, ImGui::GetColorU32(ImGuiCol_Button));
    ShineUnderPointer(area);
    if (value)
        ImGui::RenderCheckMark(ImGui::GetWindowDrawList(), Im(area.min + side * 0.2f), IM_COL32_WHITE, side * 0.6f);
    Write(text, {area.min + indent, area.size}, {.anchor = TextStyle::Anchor::UpperLeft}, area.size.x - indent.x);
    return clicked;
}

bool Slider(const std::string& name, float& value, float least, float most) {
    // NextFieldArea runs before the slider itself, so the width it sets applies to this one.
    // NoInput keeps the library from turning the slider into a text field.
    const bool changed = ImGui::SliderFloat(Identify(name, NextFieldArea()).c_str(), &value, least, most, "%.2f",
                                            ImGuiSliderFlags_NoInput | ImGuiSliderFlags_AlwaysClamp);
    if (ImGui::IsItemActive()) heldSlider = ImGui::GetItemID();
    return changed;
}

bool SelectionGrid(int& selected, std::span<const std::string> texts, int columns) {
    const int before = selected;
    // Room for the spacing between columns, with 2 pixels to spare for the one that NextArea adds.
    // With 396 pixels, a spacing of 4 and 4 columns this gives 94. Columns must be above zero.
    const float width = (ImGui::GetContentRegionAvail().x + ImGui::GetStyle().ItemSpacing.x) / float(columns) -
                        ImGui::GetStyle().ItemSpacing.x - 2;
    Row([&] {
        for (int i = 0; i < std::ssize(texts); i++) {
            const auto choice = [&] {
                if (Button(texts[i], {width, 0})) selected = i;
            };
            // Compares with the choice from before the loop, so a click does not tint two buttons
            // in one frame. An index outside the texts tints none.
            i == before ? Tinted({0.3f, 0.9f, 0.4f, 1}, choice) : choice();
        }
    });
    // A click on the button already chosen is no change.
    return selected != before;
}

bool TextField(const std::string& name, std::string& value) {
    // The library edits its own copy while the field is active, so refilling this one each frame
    // loses no typing, and the value stays as it was until Enter.
    std::string letters = value;
    // Room for 255 more bytes and the closing zero.
    letters.resize(value.size() + 256);
    const bool entered = ImGui::InputText(Identify(name, NextFieldArea()).c_str(), letters.data(), letters.size(),
                                          ImGuiInputTextFlags_EnterReturnsTrue | ImGuiInputTextFlags_AutoSelectAll);
    // Through c_str, so that the string ends at the zero and not at the buffer's size.
    if (entered) value = letters.c_str();
    return entered;
}

bool Button(Area area, const std::string& text, const TextStyle& style) {
    bool clicked = false;
    OnWholeScreen([&] {
        // The window over the whole screen catches nothing by itself; without this the press would
        // go to the game.
        DebugPass::CatchPointerIn(area);
        clicked = Clickable(text, area);
        // One pixel smaller on each side, so that adjoining buttons stay apart: 100 by 40 is
        // painted as 98 by 38.
        if (style.framed) Plate({area.min + 1.0f, area.size - 2.0f}, Face(ImGui::GetColorU32(ImGuiCol_Button, 0.55f)));
        ShineUnderPointer(area);
        Write(text, area, style, 0);
    });
    return clicked;
}

void Box(Area area, const std::string& text, const TextStyle& style) {
    OnWholeScreen([&] {
        Identify(text, area);
        if (style.framed) Plate(area, Face(boxFace));
        Write(text, area, style, 0);
    });
}

void Box(Area area, const Sprite* picture) {
    if (!picture) return;
    OnWholeScreen([&] {
        Identify(picture->Name(), area);
        for (const Sprite::Frame& piece : picture->Pieces()) {
            // Pieces are placed in fractions of the picture with y upwards. One that fills the
            // lower half ends at 0.5, so its upper corner lies 0.5 of the height down.
            const Vector2 corner = area.min + Vector2(piece.inside.min.x, 1 - piece.inside.Max().y) * area.size;
            const Vector2 page(piece.texture->Width(), piece.texture->Height());
            piece.texture->Want();
            // The texture travels as a bare pointer until Render casts it back, so it has to live
            // until then. Pixels over the page's size give the library's fractions: 64 of 256 is
            // 0.25.
            ImGui::GetWindowDrawList()->AddImage(piece.texture, Im(corner), Im(corner + piece.inside.size * area.size),
                                                 Im(piece.pixels.min / page), Im(piece.pixels.Max() / page));
        }
    });
}

void Label(Area area, const std::string& text, TextStyle style) {
    // The style is this function's own copy, so the caller's keeps its frame.
    style.framed = false;
    Box(area, text, style);
}

}  // namespace Engine::DebugUI
