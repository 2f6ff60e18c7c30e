#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>

#include "engine/Math.h"

namespace Engine {

class Sprite;

// For a component that shows controls to developers. While it is active and enabled in a debug build, OnDebugDraw runs
// once a frame, after all updates and never before OnStart.
class DebugDrawer {
public:
    DebugDrawer();
    virtual ~DebugDrawer();
    DebugDrawer(const DebugDrawer&) = delete;
    DebugDrawer& operator=(const DebugDrawer&) = delete;

    virtual void OnDebugDraw() = 0;
};

// Controls that exist for as long as OnDebugDraw asks for them. They lie over the game and are in no picture of it,
// work whatever the time scale and the game's input do, and keep their clicks to themselves.
//
//   DebugUI::ScrollArea("Level", {{0, 40}, {200, 600}}, [&] {
//       DebugUI::Toggle("Endless", endless);
//       if (DebugUI::Button("Win")) Win();
//   });
//
// All measures are pixels. Areas count from the screen's upper left corner, y downwards.
namespace DebugUI {

using Body = std::function<void()>;

struct TextStyle {
    enum class Anchor { UpperLeft, UpperCentre, UpperRight, Centre };

    Anchor anchor = Anchor::Centre;
    float size = 0;  // 0 is the usual one
    bool bold = false;
    bool italic = false;
    bool framed = true;
    std::optional<Colour> colour;
};

// The height of a line of text; it grows with the screen.
float LineHeight();

// Holds the laid-out controls, one below the other. It is as high as they are, and scrolls when the area is lower.
void ScrollArea(const std::string& name, Area area, const Body& body);
// Side by side, and on in the next line where the room ends.
void Row(const Body& body);
// One below the other, set off from what is above.
void Column(const Body& body);
// Of equal width.
void Columns(std::initializer_list<Body> bodies);
void Space(float height);
// Boxes and buttons of the body take this colour.
void Tinted(Colour colour, const Body& body);

// A control that can be changed tells whether it was, in this frame.
void Label(const std::string& text);
void Box(const std::string& text, const TextStyle& style = {});
bool Button(const std::string& text, Vector2 leastSize = {0, 0});
bool Toggle(const std::string& text, bool& value);
bool Slider(const std::string& name, float& value, float least, float most);
bool SelectionGrid(int& selected, std::span<const std::string> texts, int columns);
bool TextField(const std::string& name, std::string& value);  // changes on Enter

// Anywhere on the screen, below all scroll areas. Only the button catches the pointer.
bool Button(Area area, const std::string& text, const TextStyle& style = {});
void Box(Area area, const std::string& text, const TextStyle& style = {});
void Box(Area area, const Sprite* picture);
void Label(Area area, const std::string& text, TextStyle style = {.anchor = TextStyle::Anchor::UpperLeft});

// What the last frame has shown, in its order: for tests, which click with the simulated pointer.
struct Control {
    std::string text;  // a slider's or text field's name
    Area area;
    std::optional<Colour> tint;
};
std::span<const Control> Shown();

}  // namespace DebugUI
}  // namespace Engine
