#pragma once

#include <string_view>

#include "engine/debug/DebugUI.h"
#include "engine/input/Input.h"

// The debug interface's place in the frame and in the way of the input. Only the engine's own files use it.
namespace Engine::DebugPass {

// Calls all drawers; what they have drawn is shown with the window's next picture.
void Run();

// The input offers everything here first, and what is taken never reaches the game. Positions are the input's own.
bool TakePress(int finger, Vector2 screen);
bool TakeMove(int finger, Vector2 screen);
bool TakeRelease(int finger, Vector2 screen);
bool TakeWheel(float notches, Vector2 screen);
bool TakeKey(Key key);
bool TakeText(std::string_view letters);

// For the controls: notes one, and gives how many of the same text this frame has had before it.
int Note(DebugUI::Control control);
void CatchPointerIn(Area area);

}  // namespace Engine::DebugPass
