#include "devtools/automation/UIAutomationTakeScreenShots.h"

#include <filesystem>

#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(UIAutomationTakeScreenShots)

namespace {
// In the working folder: the player's own is thrown away with the bots' player.
constexpr const char* PicturesFolder = "LevelScreenShots";
}  // namespace

void UIAutomationTakeScreenShots::OnDebugDraw() {
    if (running && Engine::DebugUI::Button(Engine::Area{{0, 0}, {200, 50}}, "Stop test")) StopTest();
}

void UIAutomationTakeScreenShots::StartTest() {
    Engine::KeepAcrossScenes(Host());
    PellwynBlackboard::Instance()->SetDisableTutorials(true);
    Engine::Files::MakeFolder(PicturesFolder);
    Engine::Log::Info("The levels' pictures go to " + std::filesystem::absolute(PicturesFolder).string());
    SetLevelAndStartGame();
    running = true;
}

void UIAutomationTakeScreenShots::StopTest() {
    if (!std::exchange(running, false)) return;
    Engine::LoadScene("UIAutomationScene");
    Engine::Destroy(Host());
}

void UIAutomationTakeScreenShots::SetLevelAndStartGame() {
    const int level = _levelToStart++;
    Savegame::Current().SetNextLevel(level, Savegame::GameContext::NormalProgression);
    Engine::LoadScene("Game");
    Engine::StartRoutine(this, TakePicture(level));
}

Engine::Routine UIAutomationTakeScreenShots::TakePicture(int level) {
    co_await Engine::Seconds(1);
    co_await Engine::Until(
        [] { return Match3BoardGameLogic::IsInstanceValid() && Match3BoardGameLogic::Instance()->IsReady(); });
    co_await Engine::Seconds(timeInGame);

    Engine::Window::Screenshot(Engine::Format("{1}/ScreenShot_Level_{0}.png", level, PicturesFolder));
    if (Engine::Resources::Exists(Engine::Format("Levels/Level_{0}", _levelToStart))) {
        SetLevelAndStartGame();
    } else {
        StopTest();
    }
}
