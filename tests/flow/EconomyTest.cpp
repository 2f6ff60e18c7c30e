#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Clock.h"
#include "flow/FlowTest.h"
#include "flow/economy/DailyReward.h"
#include "flow/economy/LivesPopup.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/Reward.h"
#include "flow/economy/RewardPopup.h"
#include "flow/popups/PopupManager.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

namespace {

class EconomyTest : public FlowTest {
protected:
    void SetUp() override {
        Engine::Clock::Set(Engine::Clock::ToTicks({2024, 5, 1, 10}));
        FlowTest::SetUp();
    }
    void TearDown() override {
        FlowTest::TearDown();
        Engine::Clock::FollowSystem();
    }
    static LivesSystem& Lives() { return LivesSystem::Instance(); }
    static std::int64_t SecondsToNext() { return Lives().TimeUntilNextDelivery() / Engine::Clock::TicksPerSecond; }
};

TEST_F(EconomyTest, LivesFollowTheRemoteTable) {
    TweaksSystem* tweaks = TweaksSystem::Load();
    Engine::Game::Frames(1);
    EXPECT_EQ(LivesSystem::Instance().MaxLives(), 5);
    tweaks->intValues["MaxLives"] = 9;
    tweaks->OnRemoteTweaksLoaded();
    EXPECT_EQ(LivesSystem::Instance().MaxLives(), 9);
}

TEST_F(EconomyTest, EachContextHasLivesOfItsOwn) {
    const std::string usual = LivesSystem::CurrentContext();
    Lives().Consume(2);
    LivesSystem::SetCurrentContext("event");
    EXPECT_EQ(Lives().Lives(), 5);
    Lives().Consume(1);
    LivesSystem::SetCurrentContext(usual);
    EXPECT_EQ(Lives().Lives(), 3);
}

TEST_F(EconomyTest, LivesComeBackWhileTheGameIsClosed) {
    EXPECT_EQ(Lives().Lives(), 5);
    EXPECT_EQ(SecondsToNext(), 0);
    EXPECT_TRUE(Lives().Consume(1));
    EXPECT_EQ(std::pair(Lives().Lives(), SecondsToNext()), std::pair(4, std::int64_t(1800)));
    EXPECT_TRUE(Lives().Consume(1));

    Engine::Clock::Advance(600);
    Restart();
    EXPECT_EQ(Lives().Lives(), 3);
    EXPECT_TRUE(Lives().Consume(1));
    EXPECT_EQ(std::pair(Lives().Lives(), SecondsToNext()), std::pair(2, std::int64_t(1200))) << "progress is kept";
    EXPECT_EQ(Lives().TimeUntilFull() / Engine::Clock::TicksPerSecond, 1200 + 2 * 1800);

    Engine::Clock::Advance(1200);
    EXPECT_EQ(Lives().Lives(), 3);
    Lives().Fill();
    EXPECT_EQ(Lives().Lives(), 5);

    Lives().SetLives(0);
    EXPECT_FALSE(Lives().Consume(1));
    EXPECT_EQ(SecondsToNext(), 1800);
}

TEST_F(EconomyTest, LivesBeyondTheLimitAndWithoutEnd) {
    Lives().Consume(1);
    Lives().AddLives(3);
    EXPECT_EQ(Lives().Lives(), 7);
    Lives().Consume(1);
    EXPECT_EQ(std::pair(Lives().Lives(), SecondsToNext()), std::pair(6, std::int64_t(0)));
    Lives().SetLives(2);
    Lives().Save();

    LivesSystem::AddInfiniteLivesPeriod(600, false);
    LivesSystem::AddInfiniteLivesPeriod(3600, false);
    EXPECT_EQ(LivesSystem::GetTimerString(LivesSystem::GetInfiniteLivesPeriod()), "01:10:00");
    EXPECT_TRUE(Lives().Consume(1));
    Engine::Clock::Advance(4200);
    EXPECT_FALSE(LivesSystem::InfiniteLives());
    EXPECT_EQ(Lives().Lives(), 5);
}

TEST_F(EconomyTest, AClockThatWasAheadCostsNoMoreThanOneWait) {
    LoadScene();
    Savegame::Current().SetNextLevel(15);
    const std::int64_t now = Engine::Clock::Utc();
    Engine::Clock::Advance(365 * 24 * 3600);
    Lives().Consume(1);
    DailyReward::OnCollected();
    Engine::Clock::Set(now);
    EXPECT_EQ(std::pair(Lives().Lives(), SecondsToNext()), std::pair(0, std::int64_t(1800)));
    EXPECT_FALSE(LivesSystem::CanPlay());
    EXPECT_EQ(DailyReward::GetTimeToNextSurface(), 24 * 3600);

    Engine::Clock::Advance(1800);
    Restart();
    EXPECT_EQ(Lives().Lives(), 1);
    Lives().SetLives(0);
    LivesSystem::AddInfiniteLivesPeriod(60, false);
    EXPECT_TRUE(LivesSystem::CanPlay());
    Savegame::Current().SetNextLevel(15);
    Engine::Clock::Advance(23 * 3600 + 1800);
    EXPECT_EQ(DailyReward::GetTimeToNextSurface(), 0);
}

TEST_F(EconomyTest, ARefillTimeOfNothingCountsAsTheUsualOne) {
    TweaksSystem::Instance()->intValues["LifeRefillTime"] = 0;
    Lives().Consume(2);
    EXPECT_EQ(std::pair(Lives().Lives(), SecondsToNext()), std::pair(3, std::int64_t(1800)));
}

TEST_F(EconomyTest, RewardTexts) {
    const std::pair<const char*, std::string> cases[] = {
        {"3003xCoins|2xLives", "3003 Coins, 2 Lives, "},
        {" 5 x ExtraMoves |5400xUnlimitedLives", "5 ExtraMoves, 1h30m UnlimitedLives, "},
        {"0xCoins|-3xCoins|5xcoins|5xGems|Coins|xCoins|99999999999xCoins|1.5xCoins", ""},
        {" none ", ""},
        {"", ""}};
    for (const auto& [text, expected] : cases) {
        std::string found;
        for (const Reward& reward : Reward::TryParseRewards(text)) {
            found += reward.ReadableAmount() + " " + Engine::NameOf(reward.Name) + ", ";
        }
        EXPECT_EQ(found, expected) << text;
    }
    EXPECT_EQ(Engine::WriteJson(Reward::GetAnalyticsInfo({{Reward::RewardNames::Coins, 50}})),
              R"({"rewardProducts":{"virtualCurrencies":[{"virtualCurrency":{"virtualCurrencyAmount":50,)"
              R"("virtualCurrencyName":"Coins","virtualCurrencyType":"SoftCoin"}}]}})");
}

TEST_F(EconomyTest, TheDailyGiftComesOnceADayAndBeginsAgain) {
    LoadScene();
    TweaksSystem::Instance();
    Engine::Game::Frames(2);  // it reads its tables
    Savegame* player = &Savegame::Current();
    player->SetNextLevel(14);
    EXPECT_EQ(DailyReward::GetTimeToNextSurface(), -1);
    player->SetNextLevel(15);
    player->Save();
    std::erase_if(TweaksSystem::Instance()->stringValues,
                  [](const auto& value) { return value.first > "DailyReward_Reward_2" && value.first < "E"; });

    std::string gifts;
    for (int day = 0; day < 3; day++) {
        EXPECT_EQ(DailyReward::GetTimeToNextSurface(), 0);
        const std::string gift = DailyReward::NextRewardText();
        gifts += gift + " ";
        const int coins = player->coins;
        RewardPopup::ShowDaily(day == 1 ? "7xCoins|3xCoins" : gift, DailyReward::OnCollected);
        Engine::Game::RunFor(0.5f);
        Tap(PopupManager::Instance()->FrontPopup()->Host()->Find("Panel/ButtonCollect"));
        Engine::Game::RunFor(0.5f);
        EXPECT_FALSE(PopupManager::Instance()->IsShowingPopups());
        EXPECT_EQ(player->coins, coins + (day == 1 ? 10 : 900));
        EXPECT_NEAR(DailyReward::GetTimeToNextSurface(), 24 * 3600, 1);
        Engine::Clock::Advance(24 * 3600);
    }
    EXPECT_EQ(gifts, "900xCoins 1xHammerPowerUp 900xCoins ");
}

// Coins and lives lie in two files. The program is killed while one of them can't be written.
TEST_F(EconomyTest, AllOfAPurchaseOrAGiftIsKeptOrNothing) {
    const std::string savegame = folder / "savegame.tsg";
    for (const auto& [file, coins, lives] : {std::tuple("settings.json.new", 107, 6), {"savegameTmp.tsg", 1000, 0}}) {
        SCOPED_TRACE(file);
        LoadScene();
        Savegame::Current().coins = 1000;
        Lives().SetLives(0);
        Lives().Save();
        const std::int64_t due = DailyReward::StoredDailyRewardData().NextSurfaceUTCTicks;
        Engine::Files::MakeFolder(folder / file + "/in the way");

        LivesPopup::Show();
        Engine::Game::RunFor(0.5f);
        PopupManager::Instance()->FrontPopup()->OnPopupPanelButtonClick("refill");
        Engine::Game::RunFor(0.5f);
        const auto before = Engine::Files::ReadText(savegame);
        Reward::Award(Reward::TryParseRewards("1xLives|7xCoins"), [&] {
            DailyReward::OnCollected();
            EXPECT_EQ(Engine::Files::ReadText(savegame), before) << "not before everything is done";
        });
        Engine::Settings::Reload();
        Engine::Files::Delete(folder / file);
        Restart();
        EXPECT_EQ(std::pair(Savegame::Current().coins, Lives().Lives()), std::pair(coins, lives));
        EXPECT_EQ(DailyReward::StoredDailyRewardData().NextSurfaceUTCTicks > due, lives > 0);
    }
}

}  // namespace
