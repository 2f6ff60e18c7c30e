#include "flow/scenes/level/GameFtueLogger.h"

#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "flow/scenes/level/GameFSMStateWin.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "services/outside/FTUELogger.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameFtueLogger)

namespace {

constexpr int FirstLevelOfOldPlayers = 16;

}  // namespace

void GameFtueLogger::OnCreate() {
    const auto context = Savegame::Current().CurrentGameContext();
    if (context != Savegame::GameContext::NormalProgression) Engine::Destroy(this);
}

void GameFtueLogger::OnStart() {
    currentLevel = Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
    if (currentLevel >= FirstLevelOfOldPlayers) {
        Engine::Destroy(this);
        return;
    }
    Match3BoardGameLogic::Instance()->OnStartGame.Add(
        this, [this] { FTUELogger::LogFTUEAnalytic(Engine::Format("{0}{1:00}_Level{0}Start", currentLevel, step)); });
    PellwynTutorialManager::OnStartAnyAction.Add(this, [this](int) { NextStep("TutorialStep{1:00}"); });
    PellwynTutorialManager::OnFinishAllActions.Add(this, [this] { NextStep("PlayerFree"); });
    GameFSMStateWin::OnLevelWin.Add(this, [this] { NextStep("PlayerWin"); });
    GameFSMStateWin::OnCollectGameRewards.Add(this, [this] { NextStep("PlayerCollect"); });
}

// "301_TutorialStep01": the level, the step in it and what it was.
void GameFtueLogger::NextStep(const char* what) {
    step++;
    FTUELogger::LogFTUEAnalytic(Engine::Format(std::string("{0}{1:00}_") + what, currentLevel, step));
}
