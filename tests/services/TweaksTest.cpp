#include "services/state/TweaksSystem.h"

#include <nlohmann/json.hpp>

#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Format.h"
#include "engine/Web.h"
#include "engine/WebServer.h"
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
            "dDNAParameterNameTweaksFile": "tweaksFile"}}}}}})", server.base));
        AnalyticsClient::Use(std::make_unique<ClientWithParameters>(tableName));
        TweaksSystem* tweaks = Start();
        const int asked = server.asked;
        DeltaDNAAnalytics::OnSdkInitDDNA();
        for (int i = 0; i < 2000 && !log.Contains("use remote file?"); i++) {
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
                       " Value \tRemark\tName\tType\r\n"
                       "12\t\tA\tint\r\n"
                       "1.5\t\tA\tfloat\r\n"
                       "too short\r\n"
                       "twelve\t\tB\tint\r\n"
                       "1,5\t\tC\tfloat\r\n"
                       "7\t\tD\tInt\r\n"
                       " two words \t\tE\tstring\n"
                       "mine\t\tConfigName\tstring\n"
                       "13\t\tA\tint\n"
                       "99999999999\t\tF\tint\n"
                       "\n",
                       true);
    // Only lines that end in a plain line feed have a type at their end that is known.
    EXPECT_EQ(tweaks->TryGetIntValue("A", 0), 13);
    EXPECT_EQ(tweaks->TryGetStringValue("E", ""), "two words");
    for (const char* bad : {"B", "D", "F", "MaxLives"}) EXPECT_EQ(tweaks->TryGetIntValue(bad, -1), -1) << bad;
    EXPECT_EQ(tweaks->TryGetFloatValue("C", -1), -1);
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
    server.pages["/prod/special-2.tsv"] = "Type\tName\tValue\nint\tMaxLives\t7\n";
    TweaksSystem* tweaks = StartWith(server);
    EXPECT_EQ(tweaks->TryGetIntValue("MaxLives", 0), 6);
    EXPECT_EQ(tweaks->CurrentConfigName(), "usual.tsv");
    DeltaDNAAnalytics::OnSdkInitDDNA();
    EXPECT_TRUE(log.Contains("[TweaksSystem] Skipping tweaks sync")) << "once an hour is enough";
}

TEST_F(TweaksTest, WhatIsNoTableChangesNothing) {
    WebServer server;
    const std::string good = "Type\tName\tValue\nint\tMaxLives\t6\n";
    Engine::Files::Write(folder / "tweaks/usual.tsv", good);
    Engine::Settings::SetText("TweaksSystem_LocalDate", Engine::Device::Current().application.version + "_1");
    for (const char* page : {"<html>Please log in</html>", "", "Type\tName\n"}) {
        SCOPED_TRACE(page);
        server.pages["/prod/usual.tsv"] = page;
        Engine::Log::Capture fresh;
        TweaksSystem* tweaks = StartWith(server);
        EXPECT_EQ(tweaks->TryGetIntValue("MaxLives", 0), 6) << "the table fetched earlier is used";
        EXPECT_EQ(Engine::Files::ReadText(folder / "tweaks/usual.tsv"), good);
    }
}

}  // namespace
