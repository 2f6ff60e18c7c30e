/*
 * Runs a whole test from one preset. StartTest sets up both bots, gives the player what the preset
 * names and loads the title; from then on each loaded scene switches both bots off and turns on
 * the one that fits. The preset must be set before StartTest, which reads it without a test. Scene
 * loads are ignored until running is set.
 */
#include "devtools/automation/UIAutomationPlayNormal.h"

#include <limits>

#include "devtools/automation/BotHand.h"
#include "devtools/automation/UIAutomationGamePlayer.h"
#include "devtools/automation/UIAutomationMapPlayer.h"
#include "engine/debug/OptionPanel.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scene.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(UIAutomationPlayNormal)

namespace {
// A week and an hour: 169 hours of 3600 seconds, or 608400.
constexpr int SecondsOfInfiniteLives = (7 * 24 + 1) * 3600;
}

void UIAutomationPlayNormal::OnStart() {
    Engine::OnSceneLoaded.Add(this, &UIAutomationPlayNormal::OnSceneLoaded);
}

void UIAutomationPlayNormal::OnDebugDraw() {
    // Centres a button 200 wide: a screen of 1080 gives 440.
    const float left = float(Engine::Screen::Width() - 200) / 2;
    if (running && Engine::DebugUI::Button(Engine::Area{{left, 0}, {200, 100}}, "Stop test")) StopTest();
}

void UIAutomationPlayNormal::StartTest() {
    // This component and both bots live on the host, so it has to outlast the scene loads.
    Engine::KeepAcrossScenes(Host());
    Engine::OptionPanel::Pin("TimeScale");
    gamePlayer = Host()->GetOrAdd<UIAutomationGamePlayer>();
    gamePlayer->SetConfig(*customConfig);
    mapPlayer = Host()->GetOrAdd<UIAutomationMapPlayer>();
    mapPlayer->SetConfig(*customConfig);
    players = {mapPlayer, gamePlayer};
    // No bot may act before a scene that it knows is loaded.
    DisableAllPlayers();
    ConfigAutomator();
    Engine::LoadScene("Home");
    running = true;
}

void UIAutomationPlayNormal::StopTest() {
    // A second call, or one before any test, leaves the host alone.
    if (!std::exchange(running, false)) return;
    Engine::OptionPanel::Pin("TimeScale", false);
    Engine::Destroy(Host());
}

void UIAutomationPlayNormal::DisableAllPlayers() {
    for (const auto& player : players) player->SetEnabled(false);
}

void UIAutomationPlayNormal::ConfigAutomator() {
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    blackboard->SetDisableTutorials(customConfig->disableTutorials);
    if (customConfig->infiniteLives) LivesSystem::AddInfiniteLivesPeriod(SecondsOfInfiniteLives, false);
    // An amount of 0 is set like any other and empties the purse.
    if (customConfig->coins >= 0) blackboard->savegame.coins = customConfig->coins;
    if (customConfig->stars >= 0) blackboard->savegame.starsCount = customConfig->stars;

    auto* values = Host()->AddComponent<TweaksOverride>();
    values->tweaks = customConfig->configTweaks();
    values->OverrideTweaks();
    // A table from the server would replace them.
    TweaksSystem::Instance()->SecondsBetweenTweaksSync = std::numeric_limits<float>::infinity();
}

void UIAutomationPlayNormal::OnSceneLoaded(const std::string& name) {
    if (!running) return;
    // Switching off first matters even from one level to the next: it lets the bot's OnEnable run
    // again and hook itself to the objects of the new scene.
    DisableAllPlayers();
    if (name.starts_with("Home")) {
        PellwynBlackboard::Instance()->DeactivateFirstSession();
        Engine::StartRoutine(this, LeaveTitle());
    }
    if (name.starts_with("Map")) mapPlayer->SetEnabled(true);
    if (name.starts_with("Game")) gamePlayer->SetEnabled(true);
}

Engine::Routine UIAutomationPlayNormal::LeaveTitle() {
    Engine::Ref<Engine::SceneObject> play;
    do {
        // Looks once a frame, as the button may appear only some time after the scene has loaded.
        co_await Engine::NextFrame();
    } while (!(play = Engine::Find("BtnPlay")));
    co_await Engine::Seconds(2);
    BotHand::ReleaseIn(play);
}
