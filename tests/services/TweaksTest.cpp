#include "services/state/TweaksSystem.h"

#include <nlohmann/json.hpp>

#include "engine/WebServer.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/system/Web.h"
#include "services/ServicesTest.h"
#include "services/outside/Analytics.h"
#include "services/outside/AnalyticsClient.h"
#include "services/state/PellwynBlackboard.h"

namespace {

// Names a remote table for this player.
class ClientWithParameters : public AnalyticsClient {
public:
    explicit ClientWithParameters(std::string tableName) : tableName(std::move(tableName)) {}
    bool HasStarted() const override { return true; }
    void RecordEvent(const std::string&, const Engine::Json&, const GameParameters& onParameters) override {
        if (!tableName.empty()) onParameters({{"tweaksFile", tableName}});
    }

private:
    std::string tableName;
};

class TweaksTest : public ServicesTest {
protected:
    void SetUp() override {
        setenv("no_proxy", "127.0.0.1", 1);
        WriteContent("Data/tweaks_local.tsv", "Type\tName\tValue\nint\tMaxLives\t5\n");
    }

    TweaksSystem* Start() {
        TweaksSystem* tweaks = TweaksSystem::Load();
        Engine::Game::Frame(0.02f);
        return tweaks;
    }

    // Starts the game with this server and waits for the table that the service's configuration lets it fetch.
    TweaksSystem* StartWith(const WebServer& server, const std::string& tableName = {}) {
        WriteContent("Data/TweaksSystem.json", Engine::Format(R"({{"components": {{"TweaksSystem": {{
            "remoteFileBaseURLPattern": "{0}", "remoteTweaksDefaultFileName": "usual.tsv",
            "dDNAParameterNameTweaksFile": "tweaksFile"}}}}}})",
                                                              server.base));
        AnalyticsClient::Use(std::make_unique<ClientWithParameters>(tableName));
        TweaksSystem* tweaks = Start();
        const int asked = server.asked;
        const Engine::Log::Capture fresh;
        DeltaDNAAnalytics::OnSdkInitDDNA();
        for (int i = 0; i < 2000 && !fresh.Contains("use remote file?"); i++) {
            Engine::Web::Pump();
            Engine::Game::Frame(0.02f);
            usleep(1000);
        }
        EXPECT_EQ(server.asked, asked + 1);
        return tweaks;
    }
};

TEST_F(TweaksTest, ATableWithBadLinesGivesAllItsGoodOnes) {
    TweaksSystem* tweaks = Start();
    tweaks->LoadTweaks("wild",
                       "Name\tRemark\tType\t Value \r\n"
                       "A\t\tint\t12\r\n"
                       "A\t\tfloat\t1.5\r\n"
                       "too short\r\n"
                       "B\t\tint\ttwelve\r\n"
                       "C\t\tfloat\t1,5\r\n"
                       "D\t\tInt\t7\r\n"
                       "E\t\tstring\t two words \r\n"
                       "ConfigName\t\tstring\tmine\r\n"
                       "A\t\tint\t13\n"
                       "F\t\tint\t99999999999\n"
                       "G\t\tint\t-5\n"
                       "H\t\tint\t2000000000\n"
                       "\n",
                       true);
    EXPECT_EQ(tweaks->TryGetIntValue("A", 0), 13);
    EXPECT_EQ(tweaks->TryGetFloatValue("A", 0), 1.5f);
    EXPECT_EQ(tweaks->TryGetStringValue("E", ""), "two words");
    for (const char* bad : {"B", "D", "F", "MaxLives"}) EXPECT_EQ(tweaks->TryGetIntValue(bad, -1), -1) << bad;
    EXPECT_EQ(tweaks->TryGetFloatValue("C", -1), -1);
    EXPECT_EQ(tweaks->TryGetIntValue("G", -1), 0) << "no price pays the player";
    EXPECT_EQ(tweaks->TryGetIntValue("H", -1), 10'000'000);
    EXPECT_EQ(tweaks->CurrentConfigName(), "wild");

    tweaks->LoadTweaks("other", "<html>\nint\tA\t1\n", false);
    EXPECT_TRUE(log.Contains("[TweaksSystem] Malformed tweaks file, missing column"));
    EXPECT_EQ(tweaks->TryGetIntValue("A", 0), 13);
}

TEST_F(TweaksTest, HalfOfThePlayersHaveTheVariant) {
    WriteContent("Data/tweaks_variant_stars.tsv", "Type\tName\tValue\nint\tMaxLives\t8\n");
    for (const auto& [drawn, lives] : {std::pair{0.49f, 8}, {0.5f, 5}}) {
        Engine::Settings::SetFloat("starsVariant", drawn);
        Restart();
        EXPECT_EQ(Start()->TryGetIntValue("MaxLives", 0), lives);
    }
}

TEST_F(TweaksTest, ARemoteTableIsUsedAndKept) {
    WebServer server;
    server.pages["/prod/usual.tsv"] = "Type\tName\tValue\nint\tMaxLives\t6\n";
    server.pages["/prod/special-2.tsv"] = "\xEF\xBB\xBFType\tName\tValue\nint\tMaxLives\t7\n";
    // The service may name a table for this player, but no other place.
    const std::pair<const char*, int> tables[] = {
        {"special-2.tsv", 7}, {"", 6}, {"../prod/special-2.tsv", 6}, {"a?b", 6}};
    for (const auto& [name, lives] : tables) {
        SCOPED_TRACE(name);
        EXPECT_EQ(StartWith(server, name)->TryGetIntValue("MaxLives", 0), lives);
    }
    EXPECT_EQ(TweaksSystem::Instance()->CurrentConfigName(), "usual.tsv");
    DeltaDNAAnalytics::OnSdkInitDDNA();
    EXPECT_TRUE(log.Contains("[TweaksSystem] Skipping tweaks sync")) << "once an hour is enough";
}

TEST_F(TweaksTest, OnlyADebugBuildAsksForATableOfItsChoice) {
    WebServer server;
    server.pages["/dev/usual.tsv"] = "Type\tName\tValue\nint\tMaxLives\t6\n";
    server.pages["/dev/trial.tsv"] = "Type\tName\tValue\nint\tMaxLives\t7\n";
    Start()->DebugSync("trial.tsv");
    EXPECT_TRUE(log.Contains("Debug Sync call is forbidden"));

    Engine::Device::Current().application.isDebugBuild = true;
    TweaksSystem* tweaks = StartWith(server);
    EXPECT_EQ(tweaks->TryGetIntValue("MaxLives", 0), 6);
    tweaks->DebugSync("trial.tsv");
    for (int i = 0; i < 2000 && tweaks->CurrentConfigName() != "trial.tsv"; i++) {
        Engine::Game::Frame(0.02f);
        usleep(1000);
    }
    EXPECT_EQ(tweaks->TryGetIntValue("MaxLives", 0), 7);
    Engine::Device::Current().application.isDebugBuild = false;
}

TEST_F(TweaksTest, WhatIsNoTableChangesNothing) {
    WebServer server;
    const std::string good = "Type\tName\tValue\nint\tMaxLives\t6\n";
    Engine::Files::Write(folder / "tweaks/usual.tsv", good);
    Engine::Settings::SetText("TweaksSystem_LocalDate", Engine::Device::Current().application.version + "_1");
    for (const char* page : {"<html>Please log in</html>", "", "Type\tName\n"}) {
        SCOPED_TRACE(page);
        server.pages["/prod/usual.tsv"] = page;
        TweaksSystem* tweaks = StartWith(server);
        EXPECT_EQ(tweaks->TryGetIntValue("MaxLives", 0), 6) << "the table fetched earlier is used";
        EXPECT_EQ(Engine::Files::ReadText(folder / "tweaks/usual.tsv"), good);
    }
}

}  // namespace
