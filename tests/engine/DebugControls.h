#pragma once

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/debug/DebugUI.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/system/Device.h"

// Works the debug interface as a developer does: by what it shows, with the pointer.
namespace DebugControls {

// While one stands, this is a debug build with a screen of this size.
class DebugBuild {
public:
    DebugBuild(int width, int height) {
        Engine::Device::Current().application.isDebugBuild = true;
        Engine::Screen::SetSize(width, height);
    }
    ~DebugBuild() {
        Engine::Device::Current().application.isDebugBuild = false;
        Engine::Screen::SetSize(720, 1280);
    }
};

// The last one whose text begins so: an option's field comes after its name.
inline const Engine::DebugUI::Control* Find(std::string_view text) {
    const Engine::DebugUI::Control* found = nullptr;
    for (const auto& control : Engine::DebugUI::Shown()) {
        const bool exact = found && found->text == text;
        if (control.text == text || (!exact && control.text.starts_with(text))) found = &control;
    }
    return found;
}

inline Engine::Vector2 PlaceOf(std::string_view text) {
    const auto* control = Find(text);
    if (!control) throw std::runtime_error("Not shown: " + std::string(text));
    return {control->area.Centre().x, Engine::Screen::Size().y - control->area.Centre().y};
}

inline void ClickAt(Engine::Vector2 screen) {
    Engine::Input::SimulateTap(screen);
    Engine::Game::Frames(5);
}

// Turns the wheel until it is on the screen.
inline void Click(std::string_view text) {
    const float height = Engine::Screen::Size().y;
    for (int turn = 0; turn < 200; turn++) {
        const Engine::Vector2 place = PlaceOf(text);
        if (place.y > 10 && place.y < height * 0.85f) break;
        Engine::Input::SimulateWheel({place.x, height / 2}, place.y <= 10 ? -1 : 1);
        Engine::Game::Frames(2);
        if (PlaceOf(text) == place) break;
    }
    ClickAt(PlaceOf(text));
}

inline void Type(std::string_view field, std::string_view letters) {
    Click(field);
    Engine::Input::SimulateText(letters);
    Engine::Input::SimulateKey(Engine::Key::Enter);
    Engine::Game::Frames(6);
}

}  // namespace DebugControls
