/*
 * Checks the bots that play the game unattended: presets started from the menu, runs that report
 * how they ended, pictures of levels, and the filling of an area with variants. Tests first write
 * the content or story they need and then call BeginProgram, which restarts the game so that it
 * starts with them. From there they either tap through the menu scene or drive an AutomationRun,
 * which has to be told after each frame. Results are read from the save game, the log, the report
 * or the files written.
 */
#include <filesystem>

#include "devtools/automation/AreaFiller.h"
#include "devtools/automation/AutomationRun.h"
#include "devtools/automation/PictureSeries.h"
#include "devtools/automation/UIAutomationConfig.h"
#include "devtools/automation/UIAutomationPlayNormal.h"
#include "devtools/overlay/GameCheatsController.h"
#include "engine/system/Device.h"
#include "flow/scenes/level/GameFSM.h"
#include "services/state/TweaksSystem.h"
#include "story/MapTest.h"
#include "story/items/CustomizableItem.h"

namespace {

using namespace Engine;

// The whole story is played by the bots themselves, in .ci/run.
class AutomationTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        BeginProgram();
    }
    // Restart comes first, so that the debug flag, tweaks and bundles are set up for the new
    // program. Tests call this again after changing content.
    void BeginProgram() {
        Restart();
        Device::Current().application.isDebugBuild = true;
        TweaksSystem::Load();
        OpenBundles();
    }
    void OpenMenu() {
        LoadScene("UIAutomationScene");
        Settle();
    }
    // The run is advanced inside the condition, so it moves on with each check. Without a
    // condition of the caller's, the wait ends once the outcome is no longer Open. False means
    // that the time ran out.
    static bool Play(AutomationRun& run, float seconds, const std::function<bool()>& until = {}) {
        return Wait(seconds, [&] {
            run.AfterFrame();
            return until ? until() : run.Outcome() != AutomationRun::Result::Open;
        });
    }
};

TEST_F(AutomationTest, APresetChosenInTheSceneGivesItsValuesAndPlaysUntilItIsStopped) {
    // The name of this file is also the label of the button tapped below. The preset names coins
    // but no stars, so the star saved beforehand must survive.
    WriteContent("Automation/Presets/StoryB.json", R"({
        "class": "UIAutomationConfig", "defaultTweaks": "Automation/Tweaks", "disableTutorials": true, "coins": 0,
        "gameCheats": true,
        "extraTweaks": {"DailyRewardMinLevel": "7", "Share": "0.5", "Word": "hello"}, "customizableItemSelector": "OptionB"})");
    BeginProgram();
    Savegame::Current().starsCount = 1;
    OpenMenu();
    TapOn("AutomatorPlayPresset");
    const Log::Capture heard;
    TapOn("StoryB");
    EXPECT_EQ(Scene(), "Home");
    EXPECT_EQ(Savegame::Current().coins, 0);
    EXPECT_EQ(Savegame::Current().starsCount, 1);
    // The tweaks are written as strings and converted by the getter that asks for them.
    EXPECT_EQ(TweaksSystem::Instance()->TryGetIntValue("DailyRewardMinLevel", 0), 7);
    EXPECT_EQ(TweaksSystem::Instance()->TryGetFloatValue("Share", 0), 0.5f);
    EXPECT_EQ(TweaksSystem::Instance()->TryGetStringValue("Word", ""), "hello");

    // The title, a cut-scene, the first level, and two tasks.
    PictureSeries pictures(folder / "pictures", 20, "Story-Monday-Arrival");
    bool hadOverlay = false;
    ASSERT_TRUE(Wait(240, [&] {
        pictures.BeforeFrame();
        // Remembered across frames, because the wait ends on the map, when the level has already
        // been left.
        hadOverlay |= Scene() == "Game" && FindFirst<GameCheatsController>();
        return IsIdle() && Savegame::Current().customizedItems["Yard_Benches"].selectedSkinIdx >= 0;
    }));
    EXPECT_TRUE(hadOverlay);
    const std::vector<std::string> taken = Files::List(folder / "pictures");
    EXPECT_FALSE(taken.empty());
    // The first five characters are skipped, and the rest is the name given to the series.
    for (const std::string& name : taken) EXPECT_EQ(name.substr(5), "-Story-Monday-Arrival.png");
    // OptionB stands for the second variant, whose index is 1.
    EXPECT_EQ(Savegame::Current().customizedItems["Yard_Benches"].selectedSkinIdx, 1);
    EXPECT_EQ(Savegame::Current().GetNextLevel(), 2);
    FindFirst<UIAutomationPlayNormal>()->StopTest();
    // Fifteen seconds without leaving the map show that the bot has really stopped.
    Settle(15);
    EXPECT_EQ(Scene(), "Map");
    EXPECT_EQ(heard.Errors(), 0);
}

TEST_F(AutomationTest, EndingsLeavesContinuesAndLosesALevelBeforeItWins) {
    for (const int level : {2, 17, 20}) {  // with moves, with a clock, with two boards
        SCOPED_TRACE(level);
        BeginProgram();
        Savegame::Current().currentChapter = 5;
        Savegame::Current().SetNextLevel(level);
        AutomationRun run("Endings");
        std::string endings;
        bool wasLost = false;
        ASSERT_TRUE(Wait(500, [&] {
            // The run is advanced only while the menu scene is shown. After that, this condition
            // just watches the level.
            if (Scene() == "UIAutomationScene") run.AfterFrame();
            const GameFSM* game = GameFSM::Instance();
            const bool isLost = game && game->fsm->currentState == &game->stateLose;
            // The lost state lasts many frames, so an ending is noted only in the frame where it
            // begins.
            if (isLost && !wasLost) {
                endings += game->stateLose.loseReason == GameFSMStateLoseReason::EndOfMoves ? "lost " : "left ";
            }
            wasLost = isLost;
            return Savegame::Current().GetNextLevel() > level;
        })) << endings;
        // The level is left once, then lost, continued with bought moves and lost again, before a
        // win moves the save on to the next level.
        EXPECT_EQ(endings, "left lost lost ");
        // Whole division leaves room for coins won on the way: 99100 / 900 gives 110, and so does
        // anything up to 99899. Without a purchase it would be 111, with two 109.
        EXPECT_EQ(Savegame::Current().coins / 900, (100000 - 900) / 900) << "the extra moves are bought once";
        EXPECT_FALSE(run.HasFailed());
    }
}

TEST_F(AutomationTest, ARunIsFinishedWithItsStoryAndStuckWhenNothingMoves) {
    WriteStory({{{TaskStep("Sign", 0)}}});
    BeginProgram();
    {
        AutomationRun run("Story");
        ASSERT_TRUE(Play(run, 60));
        // Chapters count from 0, so chapter 1 is the one behind the story's only chapter.
        EXPECT_TRUE(run.Report().starts_with(R"({"result":"finished","chapter":1,"part":0,"level":1,)"))
            << run.Report();
        EXPECT_FALSE(run.HasFailed());
        // An error logged after the finish still turns the run into a failed one.
        Log::Error("Something went wrong");
        EXPECT_TRUE(run.HasFailed());
    }
    WriteStory({{{TaskStep("Sign", 0)}}, {{TaskStep("Gate", 1)}}});
    BeginProgram();
    const Log::Capture heard;
    AutomationRun run("Story");
    ASSERT_TRUE(Play(run, 60, [] { return OpenSteps() == "Gate"; }));
    // With the bot stopped at an open task nothing moves any more, which the run has to notice by
    // itself.
    FindFirst<UIAutomationPlayNormal>()->StopTest();
    // 2440 frames of a quarter second make 610 seconds of game time, within which the run must
    // give up.
    for (int frame = 0; frame < 610 * 4; frame++) {
        Game::Frame(0.25f);
        run.AfterFrame();
    }
    EXPECT_EQ(run.Outcome(), AutomationRun::Result::Stuck);
    // The log has to name the step that was open, together with its kind.
    EXPECT_TRUE(run.HasFailed() && heard.Contains("Gate (TaskNode)"));
    EXPECT_THROW(AutomationRun("Nonsense"), std::invalid_argument);
}

TEST_F(AutomationTest, ARunIsNotFinishedBeforeAChapterThatCannotBeLoaded) {
    // The second chapter is listed but empty, unlike the end of the story in the test before,
    // where no chapter follows.
    WriteStory({{{TaskStep("Sign", 0)}}, {}});
    BeginProgram();
    AutomationRun run("Story");
    ASSERT_TRUE(Play(run, 60, [&] { return run.Report().find(R"("chapter":1)") != std::string::npos; }));
    // The wait has to run out: chapter 1 is reached, yet the outcome stays Open.
    EXPECT_FALSE(Play(run, 10)) << run.Report();
}

// The program is started in this folder.
class WorkingFolder {
public:
    // The member below is initialized before this body runs, so it already holds the old folder
    // when the current one changes.
    explicit WorkingFolder(const std::string& folder) {
        Files::MakeFolder(folder);
        std::filesystem::current_path(folder);
    }
    // The current folder belongs to the whole process, so it is put back for later tests.
    ~WorkingFolder() { std::filesystem::current_path(before); }

private:
    std::filesystem::path before = std::filesystem::current_path();
};

TEST_F(AutomationTest, EachLevelFromTheFirstAskedForIsPicturedThenTheMenuReturns) {
    Json scene = ParseJson(Files::ReadText(Resources::FileOf("Scenes/UIAutomationScene.json")).value());
    // The third object must be the one with this component. Indexing JSON adds a missing key
    // instead of failing, so a wrong object would go unnoticed here.
    scene["objects"][2]["components"]["UIAutomationTakeScreenShots"]["_levelToStart"] = 29;
    WriteContent("Scenes/UIAutomationScene.json", scene.dump());
    BeginProgram();
    OpenMenu();
    // The pictures are saved relative to the current folder, so it has to change before the tap.
    const WorkingFolder here(folder / "here");
    TapOn("AutomatorOnlyLevels");
    ASSERT_EQ(Scene(), "Game");
    ASSERT_TRUE(WaitForScene("UIAutomationScene"));
    // Starting at 29 gives two pictures, so 30 is the last level.
    EXPECT_EQ(Files::List(folder / "here/LevelScreenShots"),
              (std::vector<std::string>{"ScreenShot_Level_29.png", "ScreenShot_Level_30.png"}));
}

TEST_F(AutomationTest, AnAreaIsFilledWithTheNearestVariantThatEachItemHas) {
    OpenMap();
    CustomizableItem* benches = CustomizableItem::Find("Yard_Benches");
    // Variant 7 is asked for, which none of the items below has. The benches fall back to index 2,
    // the sign to 0, and the desk still shows none.
    benches->Host()->Parent()->AddComponent<AreaFiller>()->Fill(7);
    EXPECT_EQ(benches->DisplayingRendererIdx(), 2);
    EXPECT_EQ(CustomizableItem::Find("Yard_Sign")->DisplayingRendererIdx(), 0);
    EXPECT_EQ(CustomizableItem::Find("Hall_Desk")->DisplayingRendererIdx(), -1);
}

}  // namespace
