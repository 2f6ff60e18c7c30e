#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"

union SDL_Event;

namespace Engine {

enum class Key {
    None,
    Escape,
    Enter,
    Space,
    Backspace,
    Delete,
    Tab,
    Left,
    Right,
    Up,
    Down,
    PageUp,
    PageDown,
    Home,
    End,
    Shift,
    Control,
    Alt,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Count
};

// What the player's fingers do, for those who would rather ask than be told. All of it holds for one frame; positions
// are screen pixels from the lower left corner. Escape is the back key of a phone.
namespace Input {

struct Touch {
    int fingerId = 0;  // the same as the id of the pointer's events; the mouse is finger 0
    Vector2 position{0, 0};
};

bool KeyPressed(Key key);  // in this frame
bool KeyHeld(Key key);
bool KeyReleased(Key key);
bool BackPressed();

const std::vector<Touch>& Touches();
bool MultiTouch();
void SetMultiTouch(bool value);

// The mouse or the first finger.
bool PointerPressed();
bool PointerHeld();
bool PointerReleased();
Vector2 PointerPosition();

// Radians a second about each axis of the device; 0 while it is off, and where there is none.
void EnableGyroscope(bool on = true);
Vector3 GyroscopeRate();

// Input by program, for tests and automatic players. It goes the same way as the real thing, with the next frame.
void SimulatePress(Vector2 screen, int finger = 0);
void SimulateMove(Vector2 screen, int finger = 0);
void SimulateRelease(Vector2 screen, int finger = 0);
void SimulateTap(Vector2 screen, int finger = 0);   // press in the next frame, release in the one after it
void SimulateWheel(Vector2 screen, float notches);  // away from the player spreads two fingers
void SimulateGyroscope(Vector3 rate);               // holds until the next
void SimulateKey(Key key);
void SimulateText(std::string_view letters);

// What the window has heard.
void OnWindowEvent(const SDL_Event& event);
// Takes in what has happened since the last frame, and tells it. A step of each frame.
void Update();
void Reset();

}  // namespace Input
}  // namespace Engine
