/*
 * Builds a file name from the active scene, and the next level if wanted, and saves a picture of
 * the window under it.
 */
#include "services/device/ScreenCapture.h"

#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(ScreenCapture)

void ScreenCapture::TakeScreenshot() {
    std::string name = Engine::ActiveScene()->Name();
    if (includeLevel) {
        // Pads the level to four digits: 7 gives "0007". The same scene and level give the same
        // path again.
        name = Engine::Format("{0}-{1:0000}", name, Savegame::Current().GetNextLevel());
    }
    Engine::Window::Screenshot(Engine::Files::Join(Engine::Files::PersistentFolder(), name + ".png"));
    Engine::Log::Info("[ScreenCapture] Screenshot taken: " + name);
}
