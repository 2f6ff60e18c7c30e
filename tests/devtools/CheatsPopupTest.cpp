/*
 * Drives the cheats popups by simulated taps and typing, in the home scene and on the map, and
 * checks what reaches the savegame, the clock and the scenery. Rows are looked up in whichever
 * popup is in front, so a popup has to be open before one is written to, and the written stars
 * count only once CheatsExecute is tapped. The longest test lets an automatic run play a story,
 * notes the open nodes and the look at its resting points, then jumps to some of those points and
 * compares. The others cover hiding the button, paging through the tuning values and the release
 * build.
 */
#include "devtools/automation/AutomationRun.h"
#include "devtools/automation/UIAutomationMapPlayer.h"
#include "devtools/automation/UIAutomationPlayNormal.h"
#include "devtools/options/SceneCheatsContainers.h"
#include "devtools/popups/CheatItem.h"
#include "devtools/popups/UICheatsTweaksPopup.h"
#include "engine/Time.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"
#include "flow/economy/LivesSystem.h"
#include "flow/uikit/UIStars.h"
#include "story/LookOfMap.h"
#include "story/MapTest.h"

namespace {

using namespace Engine;

class CheatsPopupTest : public MapTest {
protected:
    // The kind of build is set before Home loads, so the scene comes up under it. With false the
    // release test finds no OpenHomeCheats there.
    void OpenTitle(bool isDebugBuild = true) {
        Restart();
        Device::Current().application.isDebugBuild = isDebugBuild;
        OpenBundles();
        PellwynBlackboard::Instance()->DeactivateFirstSession();
        LoadScene("Home");
        Settle(2);
    }
    // The path goes on from the front popup's rows: "stars/Input" is sought as
    // "Panel/Rows/stars/Input". When a second popup opens on top, the same call looks into that
    // one, which is how JumpTo reaches Chapter, Part and Nodes.
    static SceneObject* Part(const std::string& path) {
        return FindFirst<PopupManager>()->FrontPopup()->Host()->Find("Panel/Rows/" + path);
    }
    static std::string ValueOf(const std::string& cheat) { return Part(cheat)->Get<CheatItem>()->Value(); }
    // Replaces a row's text as a player would. ASSERT_TRUE leaves only this helper, so after a
    // failure the calling test still goes on.
    static void Write(const std::string& row, const std::string& text) {
        Tap(Part(row + "/Input"));
        ASSERT_TRUE(TextInput::Active()) << row;
        // Typing adds to what is there, so the old content goes first. With an empty text the row
        // simply stays empty, as JumpTo needs for Nodes.
        TextInput::Active()->SetContent("");
        Engine::Input::SimulateText(text);
        Game::Frames(2);
    }
    // ButtonOk hands the three fields back to the chooseNode row as one value, CheatsExecute
    // applies it and BtnPlay leads to the map. JumpTo(5, 0) gives "5_0_null", where "null" takes
    // the place of an empty node list.
    static void JumpTo(int chapter, int part, const std::string& nodes = "") {
        TapOn("OpenHomeCheats");
        Tap(Part("chooseNode/View"));
        Settle();
        Write("Chapter", std::to_string(chapter));
        Write("Part", std::to_string(part));
        Write("Nodes", nodes);
        TapOn("ButtonOk");
        EXPECT_EQ(ValueOf("chooseNode"), Format("{0}_{1}_{2}", chapter, part, nodes.empty() ? "null" : nodes));
        TapOn("CheatsExecute");
        TapOn("BtnPlay");
        ASSERT_TRUE(WaitForScene("Map"));
    }
};

TEST_F(CheatsPopupTest, WhatIsWrittenIsAppliedAndTheStoryKeepsItsPlace) {
    OpenTitle();
    // Neither the chapter nor the time scale is written in the popup below, so both must come
    // through CheatsExecute unchanged.
    Savegame::Current().currentChapter = 5;
    Time::SetScale(1.5f);
    TapOn("OpenHomeCheats");
    Write("stars", "7");
    // Not a number: the next level is expected to be 1 afterwards.
    Write("level", "many");
    Write("powerups", "4");
    Write("infiniteLivesTime", "90");
    Tap(Part("noTutorials/Toggle"));
    Tap(Part("languageSelector/View"));
    Settle();
    TapOn("Test");
    Write("coins", "1234");  // with the caret still in it
    EXPECT_EQ(Savegame::Current().starsCount, 0);
    TapOn("CheatsExecute");

    EXPECT_EQ(Front(), "");
    EXPECT_EQ(Savegame::Current().currentChapter, 5);
    EXPECT_EQ(Savegame::Current().GetNextLevel(), 1);
    EXPECT_EQ(Savegame::Current().powerUps[Savegame::PowerupType::Hammer].amount, 4);
    EXPECT_EQ(Time::Scale(), 1.5f);
    EXPECT_TRUE(LivesSystem::InfiniteLives());
    EXPECT_TRUE(PellwynBlackboard::Instance()->DisableTutorials());
    EXPECT_EQ(LocalizationManager::Instance()->GetLanguageLoaded(), "Test");

    TapOn("BtnPlay");
    ASSERT_TRUE(WaitForScene("Map"));
    Settle();
    TapOn("OpenCheats");
    EXPECT_FALSE(Part("chooseNode"));
    // The map's popup shows what the home popup applied, but infinite lives as ON and not as the
    // 90 that was written.
    EXPECT_EQ(ValueOf("stars") + " " + ValueOf("coins") + " " + ValueOf("infiniteLivesTime"), "7 1234 ON");
    Write("stars", "9");
    TapOn("CheatsExecute");
    EXPECT_EQ(FindFirst<UIStars>()->GetInChildren<Text>()->Content(), "9");
    // Saved before the restart, so the 9 stars and 1234 coins read afterwards must come from the
    // stored game.
    Savegame::Current().Save();
    Restart();
    EXPECT_EQ(Savegame::Current().starsCount, 9);
    EXPECT_EQ(Savegame::Current().coins, 1234);
}

// A jump chooses by chance.
LookOfMap LookInOneTaste() {
    // Puts the customizable items into the same set before looking, so differences of choice don't
    // count. It changes the scene and runs two frames; both sides of the comparison go through it.
    MapCheatsContainer::SetCustomizationSet(0);
    Game::Frames(2);
    return LookOfMap::Now();
}

TEST_F(CheatsPopupTest, ADayThatIsJumpedIntoLooksAsWhenItWasPlayedTo) {
    struct Stop {
        std::string nodes;  // as the debug panel tells them
        LookOfMap look;
    };
    // A resting point is an idle map with at least one open task. Both the recording and the jumps
    // wait for this same state, or their looks couldn't be compared.
    const auto rests = [] { return IsIdle() && !Map().chapterSequencePlayer->GetOpenTasks().empty(); };
    const auto openNodes = [] { return MapCheatsContainer::GetCurrentNodes(Map().chapterSequencePlayer); };
    const Log::Capture heard;

    OpenTitle();
    Savegame::Current().starsCount = 100;
    // The map keeps its keys sorted by chapter and then part, which the backward walk below relies
    // on.
    std::map<std::pair<int, int>, std::vector<Stop>> days;  // by chapter and part
    AutomationRun run("StoryA");
    ASSERT_TRUE(Wait(3000, [&] {
        run.AfterFrame();
        // The run's outcome is asked for only while the story is not at rest; a resting frame is
        // recorded and the wait goes on.
        if (!rests()) return run.Outcome() != AutomationRun::Result::Open;
        auto& stops = days[{Savegame::Current().currentChapter, Savegame::Current().currentChapterPart}];
        // Many frames pass at one resting point, but only a changed node list adds a stop. Braces
        // evaluate from left to right, so the nodes are read before LookInOneTaste runs its
        // frames.
        if (stops.empty() || stops.back().nodes != openNodes()) stops.push_back({openNodes(), LookInOneTaste()});
        return false;
    }));
    FindFirst<UIAutomationPlayNormal>()->StopTest();
    ASSERT_EQ(days.size(), 6u);

    // Backwards, in the same run of the program: nothing of a later day may stay.
    for (auto day = days.rbegin(); day != days.rend(); ++day) {
        const auto [chapter, part] = day->first;
        // Tries the middle stop and then the first: of five stops, numbers 2 and 0. A day with one
        // stop is jumped to twice. No day is empty, since its list gets a stop as soon as it is
        // made.
        for (const std::size_t i : {day->second.size() / 2, std::size_t(0)}) {
            const Stop& stop = day->second[i];
            SCOPED_TRACE(Format("{0}_{1}_{2}", chapter, part, stop.nodes));
            LoadScene("Home");
            Settle(2);
            // The first stop is reached without naming nodes, so the day begins at its start and
            // the bot has to lead through to the first rest. The middle stop is named by its
            // nodes.
            JumpTo(chapter, part, i == 0 ? "" : stop.nodes);
            if (i == 0) NewObject("Bot")->AddComponent<UIAutomationMapPlayer>();  // for the morning's scene
            ASSERT_TRUE(Wait(200, rests));
            EXPECT_EQ(openNodes(), stop.nodes);
            // Compared with an empty list, so a failure prints the differences themselves.
            EXPECT_EQ(LookInOneTaste().DifferencesFrom(stop.look), std::vector<std::string>());
        }
    }
    EXPECT_EQ(heard.Errors(), 0);
}

TEST_F(CheatsPopupTest, ThreeFingersHideAndShowTheButtonOnceASecond) {
    OpenTitle();
    JumpTo(5, 0);
    Settle(2);
    // Two fingers, at x 300 and 350, must not be enough; they stay down while the third joins
    // them.
    for (int finger = 0; finger < 2; finger++) Engine::Input::SimulatePress({300 + 50 * finger, 600}, finger);
    Settle(0.5f);
    EXPECT_TRUE(ButtonNamed("OpenCheats"));
    Engine::Input::SimulatePress({400, 600}, 2);
    Settle(0.9f);
    EXPECT_FALSE(ButtonNamed("OpenCheats"));
    // No finger is lifted in between. The button is gone after 0.9 and back after 1.2, so holding
    // on switches it again.
    Settle(0.3f);
    EXPECT_TRUE(ButtonNamed("OpenCheats"));
}

TEST_F(CheatsPopupTest, TheViewerLeadsThroughAllTuningValues) {
    OpenTitle();
    UICheatsTweaksPopup::Show();
    Settle();
    const Text* body = Find("Values")->Get<Text>();
    const std::string first = body->Content();
    std::string all;
    // Ends only when "next" has led round to the first page again, so the pages must form a ring
    // and no later page may read like the first.
    do {
        all += body->Content();
        TapOn("next");
    } while (body->Content() != first);
    EXPECT_TRUE(all.starts_with("=================\nINT VALUES\n"));
    EXPECT_NE(all.find("-> MoreMovesCost: 900\n"), std::string::npos);
    EXPECT_NE(all.find("-> ConfigName: tweaks_"), std::string::npos);
}

TEST_F(CheatsPopupTest, TheReleaseProgramHasNoButton) {
    OpenTitle(false);
    Savegame::Current().currentChapter = 5;
    EXPECT_FALSE(ButtonNamed("OpenHomeCheats"));
    TapOn("BtnPlay");
    ASSERT_TRUE(WaitForScene("Map"));
    EXPECT_FALSE(ButtonNamed("OpenCheats"));
    // The map's idle state must not hold a button either, beyond none being found by name.
    EXPECT_FALSE(Map().stateIdle.cheatsButton);
}

}  // namespace
