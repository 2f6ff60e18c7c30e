#pragma once

#include <string>
#include <vector>

#include "engine/debug/DebugUI.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

class UIAutomationConfig;
class UIAutomationGamePlayer;
class UIAutomationMapPlayer;

// Plays the game from its title on, as a preset says: it stays through all scenes and hands each to the bot that knows
// it. Stands alone on a root object, which ends with the test.
class UIAutomationPlayNormal : public Engine::Component, public Engine::DebugDrawer {
public:
    Engine::Ref<UIAutomationConfig> customConfig;

    void StartTest();
    void StopTest();
    void DisableAllPlayers();
    // Gives the player what the preset names.
    void ConfigAutomator();

    void OnStart() override;
    void OnDebugDraw() override;

private:
    void OnSceneLoaded(const std::string& name);
    Engine::Routine LeaveTitle();

    Engine::Ref<UIAutomationGamePlayer> gamePlayer;
    Engine::Ref<UIAutomationMapPlayer> mapPlayer;
    std::vector<Engine::Ref<Engine::Component>> players;
    bool running = false;

    BOOST_DESCRIBE_CLASS(UIAutomationPlayNormal, (Engine::Component), (), (), ())
};
