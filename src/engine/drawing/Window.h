#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Game.h"
#include "engine/Math.h"

union SDL_Event;
struct SDL_Renderer;

namespace Engine {
class Batches;
}

// The window on the desktop, and the pictures that are taken of the game. Without a window nothing is drawn, and no
// graphics are even started, until a picture is asked for or a camera paints on a texture that keeps it.
namespace Engine::Window {

void Open(const Game::Settings& settings);
void Close();
bool IsOpen();
void Resize(int width, int height);  // in points
// Draws so many pixels, stretched over the window. When the player resizes it, their share stays.
void SetResolution(int width, int height);

// An upper bound on the frames in a second, beside the display's own pace, which it never lifts; 0 is none. Without a
// window nothing waits.
int TargetFrameRate();
void SetTargetFrameRate(int rate);

// Reads what the system has to say, once before each frame: everything is handed to OnEvent; closing the window quits
// the game, minimising pauses it. False while it is minimised: it has rested a little then, and no frame may follow.
bool PumpEvents();
extern std::function<void(const SDL_Event&)> OnEvent;
// From the window's points, in which the mouse is counted, to pixels of the screen with the origin in the lower left.
Vector2 ToScreen(float x, float y);

// The frame's last step: draws into the window, and takes the pictures that were asked for. What would look like the
// last frame isn't drawn again.
void DrawFrame();
// Whether the last frame was such a one.
bool IsStill();
// The next frame is drawn in any case: called when the window or the pixels of a texture have changed.
void Refresh();

// Adds what is drawn over the game and never part of a picture of it.
extern std::function<void(Batches&)> OnOverlay;

// None while nothing is to be drawn.
SDL_Renderer* Renderer();

// While one stands, there is something to draw with also without a window, if this machine can.
class Offstage {
public:
    Offstage();
    ~Offstage();
    Offstage(const Offstage&) = delete;
    Offstage& operator=(const Offstage&) = delete;
};

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba;  // rows from the top

    Colour At(int x, int y) const;  // from the lower left, as on the screen
};
// Draws the game as it stands now.
Picture Capture();
// Writes the frame in which it was asked for as a PNG file, at the end of that frame.
void Screenshot(const std::string& path);

}  // namespace Engine::Window
