// What cut-scenes do to the map, and what is left of it when they are skipped, left or killed.
#include "characters/CharacterData.h"
#include "characters/NightEvents.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/economy/LivesSystem.h"
#include "flow/uikit/UICurtain.h"
#include "services/UniqueId.h"
#include "story/LevelOnTheWay.h"
#include "story/MapTest.h"

namespace {

// Tells small stories made of cut-scene nodes and checks the map afterwards. Apart from MakeProps,
// the node helpers only build Json; nothing happens until WriteStory has written it and OpenMap
// plays it.
class SceneNodesTest : public MapTest {
protected:
    static Json Pause(float seconds) { return Node("NodeWaitForSeconds", {{"seconds", seconds}}); }
    static Json Switch(const std::string& id, bool on) {
        return Node("SetObjectStatusNode", {{"objectRefId", id}, {"enabled", on}});
    }
    static Json Make(const std::string& path) {
        return Node("InstantiatePrefabNode", {{"prefabRef", Reference(path)}});
    }
    // Connections that are given here keep WriteGraph from leading the node to the next one in the
    // list. An empty list therefore makes the node an end.
    static Json Named(const std::string& name, Json node, const std::vector<std::string>& next) {
        node["name"] = name;
        node["connections"]["output"] = next;
        return node;
    }
    // False for a thing that is switched off and for one that is not there. Where the difference
    // matters, ask UniqueIdManager::Find itself.
    static bool IsOn(const std::string& id) {
        const Engine::SceneObject* object = UniqueIdManager::Find(id);
        return object && object->ActiveSelf();
    }

    // A door that can swing, a lamp that is off, and a heap of rubble.
    Json MakeProps() {
        // The door moves along x from 0 to 5 in two seconds, so 5 is the trace that a finished
        // swing leaves. This content has to be written before WriteStory lists the bundled files,
        // which it is when MakeProps is called among its arguments.
        WriteBundled("Test/Swing", Json::parse(R"({"class": "Clip", "tracks": {"position.x": [[0, 0], [2, 5]]}})"));
        WriteBundled("Test/Props", Json::parse(R"({"name": "Props", "children": [
            {"name": "Door", "components": {"UniqueId": {"uniqueId": "Door"}, "AnimationPlayer": {}}},
            {"name": "Lamp", "active": false, "components": {"UniqueId": {"uniqueId": "Lamp"}}},
            {"name": "Rubble", "components": {"UniqueId": {"uniqueId": "Rubble"}}}]})"));
        return Make("Test/Props");
    }
    // The node stays open until the last loop is over: 2 seconds for one loop, 4 for two. With -1
    // the loops have no end.
    static Json Swing(int loops = 1) {
        return Node("ObjectAnimateNode", {{"componentRef", "Door"},
                                          {"clipRef", Reference("Test/Swing")},
                                          {"waitUntilFinish", true},
                                          {"settings", {{"loops", loops}}}});
    }
};

TEST_F(SceneNodesTest, AKilledCutSceneBeginsAgainAndAFinishedOneLeavesItsTraces) {
    const Steps repair{Pause(1), Switch("Lamp", true), Node("DestroyObjectNode", {{"objectRefId", "Rubble"}}),
                       Node("EnvironmentNode"), Swing()};
    WriteStory({{{CutScene("Props", {MakeProps()}), CutScene("Repair", repair), TaskStep("Sign")}}});
    OpenMap();
    // One second goes to the pause, and the swing takes two more. The program is thus killed when
    // the lamp is already on but the cut-scene is not over.
    Settle(2);
    ASSERT_TRUE(IsOn("Lamp"));
    ASSERT_EQ(OpenSteps(), "Repair") << "it waits for the door";

    Relaunch();
    EXPECT_EQ(OpenSteps(), "Repair");
    // The cut-scene is in its first pause again, so nothing that it did before the kill may show.
    EXPECT_FALSE(IsOn("Lamp"));
    EXPECT_TRUE(IsOn("Rubble"));
    // The night stays unlocked until the cut-scene with the EnvironmentNode has finished; the
    // second start finds it locked.
    EXPECT_TRUE(NightEvents::isNight.IsUnlocked());
    ASSERT_TRUE(Wait(5, IsIdle));

    Relaunch();
    EXPECT_EQ(OpenSteps(), "Sign");
    EXPECT_TRUE(IsOn("Lamp"));
    EXPECT_FALSE(UniqueIdManager::Find("Rubble"));
    // The swing is not played again. The door has to stand where the clip's last key puts it.
    EXPECT_FLOAT_EQ(UniqueIdManager::Find("Door")->LocalPosition().x, 5);
    EXPECT_FALSE(NightEvents::isNight.IsUnlocked());
    // The props come from a cut-scene of their own that is long finished. They have to be made
    // again at each start, but only once.
    EXPECT_EQ(std::ranges::count(Engine::AllRoots(), "Props", &Engine::SceneObject::NameText), 1);
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(SceneNodesTest, NeitherWhatIsMissingNorWhatIsEndlessHoldsTheStoryUp) {
    const Json nobody{{"characterRef", Reference("Cast/Nobody/Data")}};
    // The order matters: the first swing comes before the props and finds no door, the second has
    // its door but never ends.
    const Steps steps{Switch("Nothing", true),
                      Node("DestroyObjectNode"),
                      Node("SwapMaterialsNode", {{"componentRef", "Yard"}}),
                      Make("Test/Nothing"),
                      Swing(),
                      Node("DayPhotoNode", nobody),
                      Pause(-1),
                      MakeProps(),
                      Swing(-1),
                      Node("CurtainOutNode")};
    WriteStory({{{CutScene("Odd", steps), TaskStep("Sign")}}});
    OpenMap();
    // OpenMap runs only three frames after loading the scene, so none of the steps may hold the
    // story for longer, not even the endless swing.
    EXPECT_EQ(OpenSteps(), "Sign");
    EXPECT_EQ(log.Errors(), 1) << "the template";
}

TEST_F(SceneNodesTest, ALevelThatIsWonBesideALeftCutSceneIsKept) {
    // The main interface is shown during this cut-scene, as the play button is needed. The second
    // pause, of ten minutes, keeps it open for as long as the test lasts.
    WriteStory({{{CutScene("Lesson", {Pause(5), Pause(600)}, true), TaskStep("Sign")}}});
    OpenMap();
    TapOn("BtnPlay");
    TapOn("play");
    ASSERT_TRUE(WaitForScene("Game"));
    Settle(5);  // the left wait would be over by now
    ASSERT_TRUE(LevelOnTheWay::Win());

    Relaunch();
    // Level and star come from the savegame after a kill, although the cut-scene beside which they
    // were won was never finished.
    EXPECT_EQ(Savegame::Current().GetNextLevel(), 2);
    EXPECT_EQ(Savegame::Current().starsCount, 1);
    EXPECT_EQ(OpenSteps(), "Lesson");
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(SceneNodesTest, ASkipInABranchBeforeAJoinEndsTheConversation) {
    const auto line = [](int index) {
        return Node("DialogSayLine", {{"dialogSetup", "@Setup"}, {"speakerIdx", 0}, {"lineIdx", index}});
    };
    const Json setup = Node("DialogSetup", {{"speaker0Ref", Reference("Cast/Odalie/Data")}, {"dialogId", "Test"}});
    // The setup leads to two branches, the spoken lines and the swinging door, and Join has to
    // wait for both. After it come the lamp and one more line.
    const Steps talk{Named("Props", MakeProps(), {"@Setup"}),
                     Named("Setup", setup, {"@First", "@Door"}),
                     Named("First", line(0), {"@Second"}),
                     Named("Second", line(1), {"@Join"}),
                     Named("Door", Swing(2), {"@Join"}),
                     Named("Join", line(2), {"@Lamp"}),
                     Named("Lamp", Switch("Lamp", true), {"@Last"}),
                     Named("Last", line(3), {})};
    WriteStory({{{CutScene("Talk", talk), TaskStep("Sign")}}});
    OpenMap();
    // The door needs four seconds for its two loops. The skip comes halfway, while Join still
    // waits for that branch.
    Settle(2);
    DialogManager::Instance()->Skip();
    ASSERT_TRUE(Wait(8, IsIdle)) << Map().animationsSequencePlayer->DescribeOpenNodes();
    Settle();
    // Join and Last are lines too and are reached only after the skip. They must not bring the
    // dialog back.
    EXPECT_FALSE(DialogManager::Instance()->ActiveAndEnabled());
    EXPECT_TRUE(IsOn("Lamp"));
    EXPECT_EQ(OpenSteps(), "Sign");
}

TEST_F(SceneNodesTest, CurtainFollowsCurtainToTheEndOfTheDay) {
    const Steps evening{Node("CurtainNode", {{"duration", 1}, {"textId", "PLAY"}}),
                        Node("CurtainInNode", {{"textId", "OK"}})};
    // One chapter with two days: the evening is all of the first, so its end is the end of the
    // day.
    WriteStory({{{CutScene("Evening", evening)}, {TaskStep("Sign")}}});
    OpenMap();
    const Engine::Ref curtain = Map().curtainUI->GetInChildren<UICurtain>(true);
    // The words must match exactly and be almost opaque, so a curtain that is still fading does
    // not count.
    const auto shows = [&](const std::string& words) {
        const auto* text = curtain->GetInChildren<Engine::Text>(true);
        return curtain->ActiveAndEnabled() && text->Content() == words &&
               Engine::CanvasGroup::AlphaAt(text->Host()) > 0.99f;
    };
    EXPECT_TRUE(Wait(2, [&] { return shows("Play"); }));
    EXPECT_TRUE(Wait(4, [&] { return shows("OK"); }));
    ASSERT_TRUE(Wait(5, [] { return Map().IsIn(Map().statePartFinished); }));
    Settle(2);
    // This curtain has no words. An "OK" left over from the one before would fail here.
    EXPECT_TRUE(shows("")) << "the day's own curtain";
    EXPECT_TRUE(Wait(10, [] { return OpenSteps() == "Sign"; }));
}

TEST_F(SceneNodesTest, TheDayWaitsForItsLevel) {
    WriteStory({{{Node("LoadLevelNode"), TaskStep("Sign")}}});
    OpenMap();
    ASSERT_TRUE(WaitForScene("Game"));
    // Kept to compare after the restart: a second gift would move the end to a later time.
    const std::int64_t end = LivesSystem::InfiniteLivesEndTime();
    EXPECT_TRUE(LivesSystem::InfiniteLives());

    // The level was not won, so its node is still open and leads into the game again.
    Relaunch();
    ASSERT_TRUE(WaitForScene("Game"));
    EXPECT_EQ(LivesSystem::InfiniteLivesEndTime(), end) << "the free hour is given once";
    ASSERT_TRUE(LevelOnTheWay::Win());
    ASSERT_TRUE(WaitForScene("Map"));
    EXPECT_EQ(OpenSteps(), "Sign");
}

TEST_F(SceneNodesTest, ALevelThatDoesNotExistIsPassedOver) {
    WriteStory({{{Node("LoadLevelNode", {{"requiredLevel", 999}}), TaskStep("Sign")}}});
    OpenMap();
    Settle();
    EXPECT_EQ(OpenSteps(), "Sign");
    EXPECT_TRUE(IsIdle() && log.Contains("there is no level 999"));
}

TEST_F(SceneNodesTest, SceneryFollowsTheChapterFromItsFirstVisit) {
    // This takes the place of the game's own hotel under the same path. Both limits include their
    // chapter: weeds up to 0, roses from 1.
    WriteBundled("Hotel/Hotel", Json::parse(R"({"children": [
        {"name": "Weeds", "components": {"UniqueId": {"uniqueId": "Weeds"}, "ActivateOnChapter": {"toChapter": 0}}},
        {"name": "Roses", "components": {"UniqueId": {"uniqueId": "Roses"}, "ActivateOnChapter": {"fromChapter": 1}}}]})"));
    WriteStory({{{Pause(1)}}, {{TaskStep("Sign")}}});
    OpenMap();
    EXPECT_TRUE(IsOn("Weeds") && !IsOn("Roses"));
    // The popup comes with the second chapter, and the scenery has to have changed by the time it
    // is in front.
    ASSERT_TRUE(Wait(10, [] { return Front() == "NewDayPopup"; }));
    EXPECT_TRUE(!IsOn("Weeds") && IsOn("Roses"));
}

TEST_F(SceneNodesTest, EachChapterHasOnePlaceBehindTheBoard) {
    int chapter = 0;
    for (const char* expected : {"Yard", "Hall", "Orchard", "Cellar", "Terrace", "Terrace"}) {
        // Set before the template is instantiated, which picks the place by it. The chapters run
        // from 0 to 5, and the last two share the terrace.
        Savegame::Current().currentChapter = chapter++;
        std::string shown;
        // The names of all active places are joined, so two at once, as in "YardHall", fail just
        // as none does.
        for (const auto* place : Engine::Instantiate(Engine::LoadTemplate("Game/Background"))->Children()) {
            if (place->ActiveSelf()) shown += place->Name();
        }
        EXPECT_EQ(shown, expected);
    }
}

TEST_F(SceneNodesTest, EachDayHasOneOutfitForTheLevels) {
    // The outfit changes within chapter 1, between its parts 0 and 1, so chapter and part both
    // have to be looked at.
    const struct {
        int chapter, part;
        const char* expected;
    } days[] = {{0, 0, "Railway"}, {1, 0, "Railway"}, {1, 1, "Work"},
                {2, 0, "Work"},    {4, 0, "Work"},    {5, 0, "Evening"}};
    for (const auto& [chapter, part, expected] : days) {
        Savegame::Current().currentChapter = chapter;
        Savegame::Current().currentChapterPart = part;
        std::string shown;
        for (const auto* outfit : Engine::Instantiate(Engine::LoadTemplate("Game/Outfits"))->Children()) {
            if (outfit->ActiveSelf()) shown += outfit->Name();
        }
        EXPECT_EQ(shown, expected) << chapter << ", " << part;
    }
}

TEST_F(SceneNodesTest, ThePigletGetsAPlainName) {
    const Json naming = Node("NamePiggyNode", {{"characterRef", Reference("Cast/Piggy/Data")}});
    // Brackets, tabs, line breaks and outer blanks are dropped, but "$" stays. The limit counts
    // characters and not bytes: "Émile von Sc" has 12 of them in 13 bytes. When nothing usable is
    // left, the name is Truffle.
    const struct {
        std::string typed;
        bool byEnter;
        std::string name;
    } cases[] = {{"", false, "Truffle"},
                 {"   ", true, "Truffle"},
                 {" <Bo>\t[$x]\n", true, "Bo$x"},
                 {"Émile von Schnitzelberg", false, "Émile von Sc"},
                 {"🐷 \u200BЛёля ぶた", true, "Truffle"},
                 {"Bo🐷", false, "Bo"}};
    Steps scenes;
    // Each case gets a cut-scene of its own, so the popup comes once for each, in the order of the
    // table.
    for (int i = 0; i < std::ssize(cases); i++) scenes.push_back(CutScene(std::to_string(i), {naming}));
    scenes.push_back(TaskStep("Sign"));
    WriteStory({{scenes}});
    OpenMap();
    for (const auto& [typed, byEnter, name] : cases) {
        Settle();
        // Back must not close this popup, or the piglet would go without a name.
        PressBack();
        ASSERT_EQ(Front(), "NamePiggyPopup");
        Engine::Input::SimulateText(typed);
        Settle(0.1f);
        byEnter ? Engine::Input::SimulateKey(Engine::Key::Enter) : TapOn("ok");
        Settle(0.1f);
        EXPECT_EQ(LoadReferenced<CharacterData>({"Cast/Piggy/Data"})->CharacterName(), name);
    }
    EXPECT_EQ(OpenSteps(), "Sign");
    EXPECT_FALSE(Engine::TextInput::Active());
}

}  // namespace
