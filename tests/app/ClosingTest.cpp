// The player may close the window while the game is still starting.
#include "engine/objects/Scene.h"
#include "services/ServicesTest.h"
#include "services/SystemInitializer.h"

namespace {

using namespace Engine;

class ClosingTest : public ServicesTest {};

TEST_F(ClosingTest, EndsInGoodOrderHoweverEarly) {
    Game::AddStartup(SystemInitializer::OnRuntimeMethodLoad);
    Game::AddStartup(TemplateInitializer::OnRuntimeLoad);
    // With 0 the quit comes before a single frame of the scene has run; 300 frames are five
    // seconds at 60 a second.
    for (const int frames : {0, 1, 30, 60, 90, 300}) {
        SCOPED_TRACE(frames);
        Restart();
        LoadScene("Launch");
        Game::Frames(frames);
        Game::Quit();
        // The quit is followed by one more frame and a pause, which must both cope with a closing
        // game.
        Game::Frame(1.0f / 60);
        Game::Pause(true);
        Game::End();
        ASSERT_EQ(log.Errors(), 0);
    }
}

}  // namespace
