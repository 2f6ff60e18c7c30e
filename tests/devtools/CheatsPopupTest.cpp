#include "devtools/popups/CheatItem.h"
#include "devtools/popups/UICheatsTweaksPopup.h"
#include "engine/Time.h"
#include "engine/system/Device.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"
#include "flow/economy/LivesSystem.h"
#include "flow/uikit/UIStars.h"
#include "story/MapTest.h"
#include "story/items/CustomizableItem.h"

namespace {

using namespace Engine;

class CheatsPopupTest : public MapTest {
protected:
    void OpenTitle(bool isDebugBuild = true) {
        Restart();
        Device::Current().application.isDebugBuild = isDebugBuild;
        OpenBundles();
        PellwynBlackboard::Instance()->DeactivateFirstSession();
        LoadScene("Home");
        Settle(2);
    }
    static SceneObject* Part(const std::string& path) {
        return FindFirst<PopupManager>()->FrontPopup()->Host()->Find("Panel/Rows/" + path);
    }
    static std::string ValueOf(const std::string& cheat) { return Part(cheat)->Get<CheatItem>()->Value(); }
    static void Write(const std::string& row, const std::string& text) {
        Tap(Part(row + "/Input"));
        ASSERT_TRUE(TextInput::Active()) << row;
        TextInput::Active()->SetContent("");
        Input::SimulateText(text);
        Game::Frames(2);
    }
    static void JumpTo(int chapter, int part) {
        TapOn("OpenHomeCheats");
        Tap(Part("chooseNode/View"));
        Settle();
        Write("Chapter", std::to_string(chapter));
        Write("Part", std::to_string(part));
        TapOn("ButtonOk");
        EXPECT_EQ(ValueOf("chooseNode"), std::to_string(chapter) + "_" + std::to_string(part) + "_null");
        TapOn("CheatsExecute");
        TapOn("BtnPlay");
        ASSERT_TRUE(WaitForScene("Map"));
    }
};

TEST_F(CheatsPopupTest, WhatIsWrittenIsAppliedAndTheStoryKeepsItsPlace) {
    OpenTitle();
    Saved().currentChapter = 5;
    Time::SetScale(1.5f);
    TapOn("OpenHomeCheats");
    Write("stars", "7");
    Write("level", "many");
    Write("powerups", "4");
    Write("infiniteLivesTime", "90");
    Tap(Part("noTutorials/Toggle"));
    Tap(Part("languageSelector/View"));
    Settle();
    TapOn("Test");
    Write("coins", "1234");  // with the caret still in it
    EXPECT_EQ(Saved().starsCount, 0);
    TapOn("CheatsExecute");

    EXPECT_EQ(Front(), "");
    EXPECT_EQ(Saved().currentChapter, 5);
    EXPECT_EQ(Saved().GetNextLevel(), 1);
    EXPECT_EQ(Saved().powerUps[Savegame::PowerupType::Hammer].amount, 4);
    EXPECT_EQ(Time::Scale(), 1.5f);
    EXPECT_TRUE(LivesSystem::InfiniteLives());
    EXPECT_TRUE(PellwynBlackboard::Instance()->DisableTutorials());
    EXPECT_EQ(LocalizationManager::Instance()->GetLanguageLoaded(), "Test");

    TapOn("BtnPlay");
    ASSERT_TRUE(WaitForScene("Map"));
    Settle();
    TapOn("OpenCheats");
    EXPECT_FALSE(Part("chooseNode"));
    EXPECT_EQ(ValueOf("stars") + " " + ValueOf("coins") + " " + ValueOf("infiniteLivesTime"), "7 1234 ON");
    Write("stars", "9");
    TapOn("CheatsExecute");
    EXPECT_EQ(FindFirst<UIStars>()->GetInChildren<Text>()->Content(), "9");
    Saved().Save();
    Restart();
    EXPECT_EQ(Saved().starsCount, 9);
    EXPECT_EQ(Saved().coins, 1234);
}

TEST_F(CheatsPopupTest, EachDayCanBeEnteredWithAllThatTheDaysBeforeItLeft) {
    struct Day {
        int chapter, part;
        const char *name, *lastRepaired, *firstRuin;
        std::size_t masksLifted;
    };
    // Backwards too: nothing of a later day may stay.
    const Day days[] = {{1, 0, "Tuesday", "Yard_Flowers", "Hall_Door", 0},
                        {4, 0, "Saturday", "Yard_Lanterns", "Terrace_Table", 3},
                        {3, 0, "Friday", "Orchard_Sty", "Terrace_Paving", 2},
                        {2, 0, "Thursday", "Hall_Television", "Orchard_Leaves", 1},
                        {1, 1, "Wednesday", "Hall_Floor", "Hall_Desk", 1},
                        {0, 0, "Monday", nullptr, "Yard_Sign", 0}};
    for (const Day& day : days) {
        SCOPED_TRACE(day.name);
        OpenTitle();
        const Log::Capture heard;
        JumpTo(day.chapter, day.part);
        ASSERT_TRUE(Wait(10, [] { return Map().chapterSequencePlayer->CurrentGraph(); }));
        EXPECT_EQ(Map().chapterSequencePlayer->CurrentGraph()->Name(), day.name);
        EXPECT_TRUE(!day.lastRepaired || CustomizableItem::Find(day.lastRepaired)->DisplayingRendererIdx() >= 0);
        EXPECT_EQ(CustomizableItem::Find(day.firstRuin)->DisplayingRendererIdx(), -1);
        EXPECT_EQ(Saved().unmaskedAreas.size(), day.masksLifted);
        EXPECT_EQ(heard.Errors(), 0);
    }
}

TEST_F(CheatsPopupTest, ThreeFingersHideAndShowTheButtonOnceASecond) {
    OpenTitle();
    JumpTo(5, 0);
    Settle(2);
    for (int finger = 0; finger < 2; finger++) Input::SimulatePress({300 + 50 * finger, 600}, finger);
    Settle(0.5f);
    EXPECT_TRUE(ButtonNamed("OpenCheats"));
    Input::SimulatePress({400, 600}, 2);
    Settle(0.9f);
    EXPECT_FALSE(ButtonNamed("OpenCheats"));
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
    Saved().currentChapter = 5;
    EXPECT_FALSE(ButtonNamed("OpenHomeCheats"));
    TapOn("BtnPlay");
    ASSERT_TRUE(WaitForScene("Map"));
    EXPECT_FALSE(ButtonNamed("OpenCheats"));
    EXPECT_FALSE(Map().stateIdle.cheatsButton);
}

}  // namespace
