#include <nlohmann/json.hpp>

#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Audio.h"
#include "engine/system/Device.h"
#include "services/ServicesTest.h"
#include "services/SystemInitializer.h"
#include "services/device/NotificationsScheduler.h"
#include "services/outside/Analytics.h"
#include "services/outside/AnalyticsInitializer.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"
#include "services/state/ServiceKeys.h"

namespace {

class StartTest : public ServicesTest {
protected:
    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        ServicesTest::SetUp();
    }
    void TearDown() override {
        Engine::Audio::End();
        ServicesTest::TearDown();
    }
    void Start() {
        SystemInitializer::OnRuntimeMethodLoad();
        TemplateInitializer::OnRuntimeLoad();
        for (int i = 0; i < 3; i++) {
            Engine::Audio::Pump();
            Engine::Game::Frame(0.02f);
        }
    }
};

TEST_F(StartTest, OutsideServicesAreOnlyWrittenDown) {
    Start();
    auto* services = Engine::NewObject("Services")->AddComponent<IntegrationsTemplate::Scripts::AnalyticsInitializer>();
    services->includeAttribution = true;
    Engine::Game::RunFor(3);
    EXPECT_EQ(log.Errors(), 0);
    Savegame::Current().SetNextLevel(7);
    Analytics::LogEvent("options", {{"option", Analytics::NextLevelAnalyticsName()}, {"platform", "test"}});

    const std::string events = Engine::Files::ReadText(folder / "analytics.log").value_or("");
    const Engine::Json event = Engine::ParseJson(events.substr(events.rfind("\n{") + 1));
    EXPECT_EQ(event["event"], "options");
    EXPECT_EQ(event["parameters"]["option"], "Level_0007");
    EXPECT_EQ(event["parameters"]["platform"], "test");
    EXPECT_EQ(event["parameters"]["userLevel"], 6);

    const std::string started = Engine::Files::ReadText(folder / "integrations.log").value_or("");
    EXPECT_NE(started.find("attribution: started"), std::string::npos);
    EXPECT_EQ(started.find(ServiceKeys::Get("Attribution")), std::string::npos);
    for (const auto& line : log.Lines()) EXPECT_EQ(line.text.find(ServiceKeys::Get("Attribution")), std::string::npos);
}

TEST_F(StartTest, WhatIsPlayedTooEarlyIsHeardWhenTheBankHasCome) {
    WriteContent("Sounds/Events.json", R"({"Main": {"UiButtonClick": {"sounds": ["MusicMap"], "loop": true}}})");
    Engine::Audio::Start();
    SoundManager::Instance()->PlaySound(SoundEvents::UI_BUTTON_CLICK);
    EXPECT_TRUE(Engine::Audio::Playing().empty());
    Start();
    EXPECT_EQ(Engine::Audio::Playing(), std::vector<std::string>{"UiButtonClick"});

    SoundManager::Instance()->EnableMusic(false);
    Restart();
    Start();
    EXPECT_FALSE(SoundManager::Instance()->MusicEnabled());
    EXPECT_TRUE(SoundManager::Instance()->SfxEnabled());
}

TEST_F(StartTest, ThePlayerIsToldOfNewLivesOnlyWhileAway) {
    std::int64_t lives = 0, reward = 3600;
    NotificationsScheduler::secondsUntilLivesAreFull = [&lives] { return lives; };
    NotificationsScheduler::secondsUntilDailyReward = [&reward] { return reward; };
    Engine::NewObject("Notifications")->AddComponent<NotificationsScheduler>();
    const auto& scheduled = Engine::Device::Current().Scheduled();

    Engine::Game::Pause(true);
    ASSERT_EQ(scheduled.size(), 1u);
    EXPECT_EQ(scheduled[0].type, "DailyReward");
    EXPECT_EQ(scheduled[0].seconds, 3600);
    Engine::Game::Pause(false);
    EXPECT_TRUE(scheduled.empty());

    lives = 90;
    reward = -1;
    Engine::Game::Pause(true);
    ASSERT_EQ(scheduled.size(), 1u);
    EXPECT_EQ(scheduled[0].title, "Rested and ready");
    Engine::Game::Pause(false);
    NotificationsScheduler::secondsUntilLivesAreFull = {};
    NotificationsScheduler::secondsUntilDailyReward = {};
}

}  // namespace
