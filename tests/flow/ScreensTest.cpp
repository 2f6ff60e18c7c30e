/*
 * Plays whole scenes and popups by tapping controls by name, then compares what the player would
 * see or own: the scene, the popup in front, its text, coins and lives. Each test loads a scene,
 * lets game time run, acts, lets time run again and only then looks, because results show up
 * frames later. Prices are tested by writing one coin too few, then the exact sum, straight into
 * Savegame::Current(). Restart() comes before the comparison where a value must outlive the
 * running game.
 */
#include "board/conditions/AbstractWinCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/system/Device.h"
#include "engine/ui/Text.h"
#include "flow/FlowTest.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/economy/LivesPopup.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/PowerupPurchasePopup.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/GamePausePopup.h"
#include "flow/popups/level/SoftLosePopup.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GameFSMStateWin.h"
#include "services/GameObjectExtensions2.h"
#include "services/device/VideoComponentListener.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"

namespace {

using Gemvale::Core::PowerUps::AbstractPowerUp;

// The game's own scenes and popups, played like by somebody who sees them.
class ScreensTest : public FlowTest {
protected:
    static void Open(const std::string& scene) {
        Engine::LoadScene(scene);
        Settle();
    }
    // The default of 1.2 s follows each load, tap and back key of this fixture, so it counts
    // towards the times that a test waits for.
    static void Settle(float seconds = 1.2f) { Engine::Game::RunFor(seconds); }
    static std::string Scene() { return Engine::ActiveScene()->Name(); }
    // The class of the popup in front, or nothing.
    static std::string Front() {
        // No manager and no popup both give an empty string, so comparing with "" means that
        // nothing is open.
        const PopupManager* manager = PopupManager::Instance();
        return manager && manager->FrontPopup() ? manager->FrontPopup()->Class().shortName : "";
    }
    // If several controls share the name, the last one found is tapped. A name that isn't found
    // ends only this helper, not the test that called it.
    static void TapOn(const std::string& name) {
        const Engine::SceneObject* found = nullptr;
        for (auto* button : Engine::FindAll<ClickableControl>()) {
            if (button->Name() == name) found = button->Host();
        }
        ASSERT_TRUE(found) << name;
        Tap(found);
        Settle();
    }
    static void GoBack() {
        PressBack();
        Settle();
    }
    static LivesSystem& Lives() { return LivesSystem::Instance(); }
};

TEST_F(ScreensTest, FromTheFirstPictureToTheMap) {
    // Not Open(), which would already run 1.2 s and miss the look at 0.9 s.
    Engine::LoadScene("Launch");
    Settle(0.9f);
    EXPECT_EQ(Scene(), "Launch");
    Settle(2);
    EXPECT_EQ(Scene(), "Home");
    TapOn("BtnPlay");
    EXPECT_EQ(Scene(), "Home") << "the film has just begun, and its button can't be seen yet";
    GoBack();
    Settle(20);
    EXPECT_EQ(Front(), "ExitGamePopup") << "a new player isn't sent on to the map while being asked";
    GoBack();
    EXPECT_EQ(Front(), "") << "the same key doesn't open it again";

    TapOn("BtnPlay");
    Settle(2);
    EXPECT_EQ(Scene(), "Map");
}

TEST_F(ScreensTest, WhatBefallsTheSaveGameIsToldOnce) {
    // Gives "nothing" rather than an empty string, so a popup with an empty message can't pass for
    // no popup.
    const auto told = [] {
        const auto* popup = PopupManager::Instance()->FrontPopup();
        return popup ? TransformExtensions::FindRecursively(popup->Host(), "Message")->Get<Engine::Text>()->Content()
                     : "nothing";
    };
    // Written before Restart(), so that the new start is the one that meets the broken file.
    Engine::Files::Write(folder / "savegame.tsg", "garbage");
    Restart();
    Open("Home");
    EXPECT_TRUE(told().starts_with("Your saved game is damaged")) << told();
    TapOn("ButtonAction");
    EXPECT_EQ(told(), "nothing");
    Settle();
    GoBack();
    EXPECT_TRUE(told().ends_with("Everything is saved.")) << told();
    GoBack();

    // A folder with something in it now holds the name savegameTmp.tsg, so no file can be written
    // under that name. The exit question must then warn of the loss, and Home must tell it once:
    // after ButtonAction, loading Home again shows nothing.
    Engine::Files::MakeFolder(folder / "savegameTmp.tsg/in the way");
    GoBack();
    EXPECT_TRUE(told().ends_with("If you leave now, they are lost.")) << told();
    Open("Home");
    EXPECT_TRUE(told().starts_with("Your latest steps aren't safe")) << told();
    TapOn("ButtonAction");
    Open("Home");
    EXPECT_EQ(told(), "nothing");
}

TEST_F(ScreensTest, ADeveloperSeesTheFilmOnlyAfterPlay) {
    // Set on the current device and not in the fixture, so the last line puts it back. The checks
    // between are EXPECTs, which let the test run on to that line even if they fail.
    Engine::Device::Current().application.isDebugBuild = true;
    Open("Home");
    Settle(2);
    EXPECT_FALSE(Engine::FindFirst<VideoComponentListener>());
    TapOn("BtnPlay");
    EXPECT_TRUE(Engine::FindFirst<VideoComponentListener>());
    // Looks once a second and stops when Home is left, so the length of the film needn't be known;
    // 120 rounds are the limit.
    for (int second = 0; second < 120 && Scene() == "Home"; second++) Settle(1);
    Settle(2);
    EXPECT_EQ(Scene(), "Map");
    Engine::Device::Current().application.isDebugBuild = false;
}

TEST_F(ScreensTest, WithoutAMapToGoToTheTitleStillAnswers) {
    // The array and the object are never closed, so the map's scene can't be parsed, and quitting
    // to it has to end in Home.
    WriteContent("Scenes/Map.json", R"({"objects": [)");
    Open("Game");
    GameFSM::Instance()->fsm->ChangeState(&GameFSM::Instance()->stateQuit, GameFSMStateQuitExitType::Map);
    Settle(5);
    ASSERT_EQ(Scene(), "Home") << "a level that has been left is no place to stay";
    Settle(20);
    TapOn("BtnPlay");
    GoBack();
    EXPECT_EQ(Scene() + " " + Front(), "Home ExitGamePopup");
    // One error for the whole test, which covers both the quit to the map and the later tap on
    // BtnPlay.
    EXPECT_EQ(log.Errors(), 1);
}

TEST_F(ScreensTest, LivesAreSoldForCoins) {
    Open("Map");
    Lives().SetLives(0);
    // One coin short of 900: the tap leads to the store, and closing that must bring back the
    // lives popup with coins and lives untouched.
    Savegame::Current().coins = 899;
    LivesPopup::Show();
    Settle();
    TapOn("ButtonRefill");
    EXPECT_EQ(Front(), "FakeStorePopup");
    GoBack();
    EXPECT_EQ(Front(), "LivesPopup");
    EXPECT_EQ(std::pair(Savegame::Current().coins, Lives().Lives()), std::pair(899, 0));

    Savegame::Current().coins = 900;
    TapOn("ButtonRefill");
    EXPECT_EQ(Front(), "");
    // The numbers are compared only after a new start, so they come from what was saved and not
    // from memory.
    Restart();
    EXPECT_EQ(std::pair(Savegame::Current().coins, Lives().Lives()), std::pair(0, 5)) << "both are kept";
}

TEST_F(ScreensTest, EndlessLivesAreCountedDown) {
    Open("Map");
    LivesSystem::AddInfiniteLivesPeriod(2 * 3600, true);
    LivesPopup::Show();
    Settle();
    const auto* timer = Engine::FindFirst<LiveTimeInfiniteLives>();
    ASSERT_TRUE(timer);
    EXPECT_TRUE(timer->Get<Engine::Text>()->Content().starts_with("01:59:"));
    // A new period replaces the running one. Added up, there would be more than two hours left;
    // instead 90 s less the waiting reads 01:28 or so, now as minutes and seconds.
    LivesSystem::AddInfiniteLivesPeriod(90, true);
    Settle();
    EXPECT_TRUE(timer->Get<Engine::Text>()->Content().starts_with("01:2"));
}

TEST_F(ScreensTest, TheStoreNeverTakesNorGivesAnything) {
    Open("Map");
    const int coins = Savegame::Current().coins;
    StorePopup::Show();
    Settle();
    std::vector<std::string> packs;
    for (auto* button : PopupManager::Instance()->FrontPopup()->GetAllInChildren<PopupButton>()) {
        // Drops the 12 letters of purchasePack and one character after them, which leaves the
        // number. An id of just those 12 letters would make substr() throw.
        if (button->id.starts_with("purchasePack")) packs.push_back(button->id.substr(13));
    }
    EXPECT_EQ(packs, (std::vector<std::string>{"0", "1", "2", "3", "4", "5"}));

    TapOn("Pack");
    EXPECT_EQ(Front(), "FakeStoreConnectingPopup");
    GoBack();
    EXPECT_EQ(Front(), "FakeStoreConnectingPopup");
    TapOn("ButtonClose");
    EXPECT_EQ(Front(), "FakeStorePopup");
    // Left alone, the connecting popup has turned into the error popup 6.2 s after the tap, as the
    // second try below shows. Here at least 9.6 s have passed since the tap, so a late error would
    // be seen.
    Settle(6);
    EXPECT_EQ(Front(), "FakeStorePopup") << "the call was ended with its popup";

    TapOn("Pack");
    Settle(5);
    EXPECT_EQ(Front(), "FakeStoreErrorPopup");
    TapOn("ButtonOk");
    EXPECT_EQ(Front(), "FakeStorePopup");
    EXPECT_EQ(Savegame::Current().coins, coins);
}

TEST_F(ScreensTest, AToolIsBoughtForCoins) {
    WriteContent("Test/Hammer.json", R"({"components": {"DestroyTilePowerUp": {"id": "Hammer"}}})");
    Open("Map");
    auto* hammer = Engine::Load<AbstractPowerUp>("Test/Hammer");
    Savegame::Current().coins = 1899;
    int bought = 0;
    PowerupPurchasePopup::Show(hammer, [&] { bought++; }, {});
    Settle();
    TapOn("ButtonPurchase");
    EXPECT_EQ(Front(), "FakeStorePopup");
    GoBack();
    Savegame::Current().coins = 1900;
    // Read right before the purchase that succeeds. The failed try at 1899 coins must not have
    // called back either, as bought ends at 1.
    const int before = hammer->Amount();
    TapOn("ButtonPurchase");
    EXPECT_EQ(std::tuple(bought, Savegame::Current().coins, hammer->Amount()), std::tuple(1, 0, before + 3));
}

TEST_F(ScreensTest, MoreMovesAreOfferedUntilThePlayerDecides) {
    Open("Game");
    std::string chosen;
    const auto show = [&] {
        SoftLosePopup::Show(
            900, [&] { chosen += "go on "; }, [&] { chosen += "store "; }, [&] { chosen += "give up "; });
        Settle();
    };
    show();
    // The back key must neither close the offer nor call anything: the next tap still needs
    // ButtonContinue, and chosen begins with "store".
    GoBack();
    Savegame::Current().coins = 899;
    TapOn("ButtonContinue");
    EXPECT_EQ(Front(), "SoftLosePopup");
    Savegame::Current().coins = 900;
    TapOn("ButtonContinue");
    EXPECT_EQ(Front(), "");
    EXPECT_EQ(Savegame::Current().coins, 900) << "whoever opened it takes them";
    show();
    TapOn("ButtonClose");
    EXPECT_EQ(chosen, "store go on give up ");
}

TEST_F(ScreensTest, PauseSwitchesSoundAndEndsWithTheLevel) {
    Open("Game");
    std::string chosen;
    const auto show = [&] {
        GamePausePopup::Show([&](const std::string& option) { chosen += option + " "; }, [&] { chosen += "closed "; });
        Settle();
    };
    show();
    SoundManager* sound = SoundManager::Instance();
    // The setting may start either way, so the taps are compared with it: one turns it round, the
    // second restores it.
    const bool music = sound->MusicEnabled();
    TapOn("Music");
    EXPECT_EQ(sound->MusicEnabled(), !music);
    TapOn("Music");
    EXPECT_EQ(sound->MusicEnabled(), music);
    TapOn("ButtonExit");
    show();
    GameFSMStateWin::OnLevelWin();
    Settle();
    EXPECT_EQ(Front(), "");
    // Two popups were opened and just two words came, so neither callback has run twice.
    EXPECT_EQ(chosen, "exit closed ");
}

TEST_F(ScreensTest, ALifeIsAtStakeFromTheFirstMoveToTheGoal) {
    Open("Game");
    // With the wait in Open() the level has 5.2 s to get going before the first pause.
    Settle(4);
    auto* lives = Engine::FindFirst<LivesDestroyer>();
    auto* logic = Gemvale::Core::Match3BoardGameLogic::Instance();
    Engine::Game::Pause(true);
    EXPECT_EQ(Lives().Lives(), 5);
    Engine::Game::Pause(false);

    logic->CountUserMove();
    EXPECT_TRUE(lives->CanDestroyLife());
    // A pause takes the life at stake at once, and going on returns it: 5, 4, 5. The pause before
    // the first move took nothing.
    Engine::Game::Pause(true);
    EXPECT_EQ(Lives().Lives(), 4);
    Engine::Game::Pause(false);
    EXPECT_EQ(Lives().Lives(), 5);
    Lives().SetLives(0);
    Engine::Game::Pause(true);
    Engine::Game::Pause(false);
    EXPECT_EQ(Lives().Lives(), 0) << "none was taken, and none comes back";

    LivesSystem::AddInfiniteLivesPeriod(60, true);
    EXPECT_FALSE(lives->CanDestroyLife());
    // Ends the endless lives first. Otherwise the next check would hold because of them and not
    // because the goal was reached.
    LivesSystem::AddInfiniteLivesPeriod(0, true);
    logic->CurrentWinCondition()->RaiseOnWinChecked();
    EXPECT_FALSE(lives->CanDestroyLife());

    logic->CountUserMove();
    EXPECT_FALSE(lives->CanDestroyLife()) << "a level is at stake once";
}

TEST_F(ScreensTest, AGameThatEndsDuringAPauseHasLostItsLife) {
    Open("Game");
    Settle(4);
    Gemvale::Core::Match3BoardGameLogic::Instance()->CountUserMove();
    Engine::Game::Pause(true);
    // Restarted without leaving the pause, which is what would have given the life back, so 4
    // remain.
    Restart();
    EXPECT_EQ(Lives().Lives(), 4);
}

}  // namespace
