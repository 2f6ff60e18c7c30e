/*
 * Plays short cut-scenes of dialogue on the real map and checks what is written on the dialogue
 * screen, which events are told and in what state the characters are left. Setup, Line and
 * WithQuestion build the nodes as JSON, and Play writes them as one cut-scene with the task Sign
 * behind it and opens the map. From there the tests act as the player does, with simulated taps.
 * Said both reads the current line and gives the game time to write it, so it has to come before a
 * tap that is meant to go on from a finished line.
 */
#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "characters/skins/PaperFace.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Sprite.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogInfo.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "services/UniqueId.h"
#include "story/MapTest.h"

// Cut-scenes that talk, on the real map. The lines have no texts, so each shows its key.
class ConversationTest : public MapTest {
protected:
    // Slots of the conversation, matching speaker0Ref and speaker3Ref in Setup.
    static constexpr int Odalie = 0, Marlo = 3;

    // The id is also the node's name, because Line refers to its conversation as "@" and that
    // name.
    static Json Setup(const std::string& id) {
        return Node("DialogSetup", {{"name", id},
                                    {"dialogId", id},
                                    {"speaker0Ref", Reference("Cast/Odalie/Data")},
                                    {"speaker3Ref", Reference("Cast/Marlo/Data")}});
    }
    // The fixed keys are merged over more, so a caller can add keys but can't replace these four.
    // Line("A", 2, Marlo) becomes the node "A2", which "@A2" can point to.
    static Json Line(const std::string& id, int index, int speaker, Json more = Json::object()) {
        more.update({{"name", id + std::to_string(index)},
                     {"dialogSetup", "@" + id},
                     {"lineIdx", index},
                     {"speakerIdx", speaker}});
        return Node(more.contains("tutorialBalloonPos") ? "DialogSayLineTutorial" : "DialogSayLine", more);
    }
    static Json Then(const std::string& node) { return {{"connections", {{"output", {"@" + node}}}}}; }
    // Line 0, a question, line 1 or 2 by its answer, and line 3.
    static Steps WithQuestion() {
        // The question has slots of its own: here Marlo is 0 and Odalie 1. Answer 0 leaves through
        // output to A1, answer 1 through output2 to A2.
        const Json question{{"speaker0Ref", Reference("Cast/Marlo/Data")},
                            {"speaker1Ref", Reference("Cast/Odalie/Data")},
                            {"question", "Stay"},
                            {"connections", {{"output", {"@A1"}}, {"output2", {"@A2"}}}}};
        return {Setup("A"),
                Line("A", 0, Marlo),
                Node("DialogMultiOption", question),
                Line("A", 1, Odalie, Then("A3")),
                Line("A", 2, Odalie),
                Line("A", 3, Marlo)};
    }

    void Play(const Steps& steps, bool showsMapMainUI = false) {
        WriteStory({{{CutScene("Intro", steps, showsMapMainUI), TaskStep("Sign")}}});
        OpenMap();
    }
    static DialogManager& Screen() { return *DialogManager::Instance(); }
    // What can be read whole in a moment.
    static std::string Said() {
        // Words that are still being written count as unsaid, so an empty result means either no
        // line at all or one that isn't finished after this time.
        Settle(2);
        for (const Engine::Text* text : Screen().GetAllInChildren<Engine::Text>()) {
            if (text->Name() == "Words" && Screen().DoneWriting()) return text->Content();
        }
        return "";
    }
    static void TapAnywhere() { Tap(Engine::Screen::Size() / 2.0f); }
    static void Skip() { Tap(Screen().Host()->Find("Skip/Button")); }
    static Character& Person(const std::string& id) { return *CharactersCache::Find({"Cast/" + id + "/Data"}); }
};

TEST_F(ConversationTest, LinesFollowEachOtherOnOneScreen) {
    // The expressions go by slot, so the fourth entry is Marlo's. The second belongs to slot 1,
    // which has no speaker here.
    const Json sad{
        {"expressionsIdsRefs",
         {Reference(""), Reference("Cast/Expressions/sad"), Reference(""), Reference("Cast/Expressions/sad")}}};
    Play({Setup("A"), Line("A", 0, Odalie), Line("A", 1, Marlo, sad), Line("A", 2, Marlo)});
    const Engine::SceneObject* marlo = Screen().Host()->Find("Right/Mirror/Front/Holder");
    const auto* mouth = Person("Marlo").GetInChildren<PaperFace>()->Host()->Find("Body/Hips/Neck/Head/Front/Smile");
    for (const auto& [line, face, mouthOnMap] : {std::tuple{"A_line_0", "default", "MarloMouth"},
                                                 {"A_line_1", "sad", "MarloMouthSad"},
                                                 {"A_line_2", "sad", "MarloMouthSad"}}) {
        EXPECT_EQ(Said(), line);
        EXPECT_EQ(marlo->Child(0)->Name(), face);
        EXPECT_EQ(mouth->Get<Engine::SkinnedMeshRenderer>()->Sprite()->Name(), mouthOnMap);
        EXPECT_NE(Person("Odalie").IsIdle(), Person("Marlo").IsIdle()) << "one of them talks";
        // The event is told when the conversation ends, so it is still missing while the last line
        // is shown.
        EXPECT_TRUE(Told("dialogScene").empty());
        TapAnywhere();
    }
    EXPECT_TRUE(Wait(2, IsIdle));
    EXPECT_FALSE(Screen().Host()->ActiveSelf());
    ASSERT_EQ(Told("dialogScene").size(), 1u);
    EXPECT_EQ(Told("dialogScene")[0]["sceneSkip"], "No Skip");
}

TEST_F(ConversationTest, APortraitMovesItsMouthWhileItsWordsAreWritten) {
    Play({Setup("A"), Line("A", 0, Marlo)});
    ASSERT_TRUE(Wait(3, [] { return Screen().Enabled(); }));
    const auto speaks = [](const char* place) {
        return Screen().Host()->Find(place)->Child(0)->Find("Lips")->ActiveSelf();
    };
    int movements = 0;
    // The step of the loop stores the state after one frame, and the body compares it with the
    // state after the next. Lips that go shut, open, shut count as 2 movements, which is the least
    // that is accepted.
    for (bool before = false; !Screen().DoneWriting(); before = speaks("Right/Mirror/Front/Holder")) {
        Engine::Game::Frames(1);
        movements += before != speaks("Right/Mirror/Front/Holder");
        EXPECT_FALSE(speaks("Left/Front/Holder"));
    }
    EXPECT_GE(movements, 2);
    EXPECT_FALSE(Wait(1, [&] { return speaks("Right/Mirror/Front/Holder"); }));
}

TEST_F(ConversationTest, ASkipEndsOneConversationAndKeepsWhatHappensInIt) {
    Play({Setup("A"), Line("A", 0, Odalie), Line("A", 1, Marlo), Line("A", 2, Marlo),
          Node("CameraMoveTo", {{"worldPos", {5, 30, -40}}, {"time", 60}}),
          Node("DialogUnlockTask", {{"taskNode", "Test/Day0_0@Sign"}}), Line("A", 3, Odalie), Setup("B"),
          Line("B", 0, Odalie)});
    Said();
    TapAnywhere();
    EXPECT_EQ(Said(), "A_line_1");
    Skip();
    EXPECT_EQ(Said(), "B_line_0");
    // The move was to take 60, far longer than the test has run, so the skip must have brought the
    // camera to its end at once.
    EXPECT_LT(Engine::Distance(Engine::MainCamera()->Host()->Position(), {5, 30, -40}), 0.01f);
    EXPECT_TRUE(Person("Marlo").IsIdle()) << "though the next line was his too";
    Skip();
    EXPECT_TRUE(Wait(2, IsIdle));
    ASSERT_EQ(Told("dialogScene").size(), 2u);
    EXPECT_EQ(Told("dialogScene")[0]["sceneSkip"], "1");
    EXPECT_EQ(Told("dialogScene")[0]["sceneID"], "000_Day0_0_Intro_A");
    // Sign is unlocked inside the cut-scene and also follows it in the story, but it may start
    // just once.
    ASSERT_EQ(Told("taskStarted").size(), 1u);
    EXPECT_EQ(Told("taskStarted")[0]["taskName"], "Sign");
}

TEST_F(ConversationTest, AQuestionOpensOnlyTheChosenBranch) {
    for (const int answer : {0, 1}) {
        // The second round needs a fresh savegame to play the same cut-scene again. The told
        // events are kept, hence the growing count below.
        Savegame::Current() = {};
        Savegame::Current().Save();
        Play(WithQuestion());
        Said();
        TapAnywhere();
        Settle(1);
        // Both buttons are looked up before the first tap, so that the second tap can still aim at
        // the one that was not chosen.
        const Engine::SceneObject* buttons[] = {ButtonNamed("leftAnswer"), ButtonNamed("rightAnswer")};
        Tap(buttons[answer]);
        Tap(buttons[1 - answer]);  // too late
        EXPECT_EQ(Said(), answer == 0 ? "A_line_1" : "A_line_2");
        TapAnywhere();
        EXPECT_EQ(Said(), "A_line_3");
        TapAnywhere();
        EXPECT_TRUE(Wait(2, IsIdle));
        ASSERT_EQ(std::ssize(Told("dialogueChoice")), answer + 1) << "one for each round";
        EXPECT_EQ(Told("dialogueChoice").back()["dialogueOption"], answer);
    }
}

TEST_F(ConversationTest, ASkipPassesOverAQuestionAndOutOfItsBranches) {
    for (const bool isAnswered : {false, true}) {
        Savegame::Current() = {};
        Savegame::Current().Save();
        Play(WithQuestion());
        Said();
        if (isAnswered) {
            TapAnywhere();
            TapOn("leftAnswer");
            EXPECT_EQ(Said(), "A_line_1");
        }
        Skip();
        EXPECT_TRUE(Wait(2, IsIdle)) << isAnswered;
    }
}

// Unlike a question in the middle of the skipped conversation, one that opens the next
// conversation is still put to the player.
TEST_F(ConversationTest, ASkipBeforeAQuestionThatBeginsAConversationLetsThePlayerAnswer) {
    Steps steps = WithQuestion();
    steps.insert(steps.begin(), {Setup("Before"), Line("Before", 0, Odalie), Line("Before", 1, Marlo)});
    steps.erase(steps.begin() + 4);  // the question comes first
    Play(steps);
    EXPECT_EQ(Said(), "Before_line_0");
    Skip();
    Settle(2);
    TapOn("leftAnswer");
    EXPECT_EQ(Said(), "A_line_1");
    TapAnywhere();
    EXPECT_EQ(Said(), "A_line_3");
}

TEST_F(ConversationTest, ALineWithoutItsConversationIsPassedOver) {
    Play({Node("DialogSayLine", Json::object()), Setup("A"), Line("A", 0, Odalie)});
    EXPECT_EQ(Said(), "A_line_0");
    EXPECT_TRUE(log.Contains("belongs to no conversation"));
}

TEST_F(ConversationTest, ALessonGoesOnOnlyWithATapOnWhatItPointsAt) {
    // The balloon position makes Line choose the tutorial node. The target is a button of the main
    // UI, which is why Play is told to show it.
    const Json tip{{"target", "BtnTasks"}, {"skippable", false}, {"tutorialBalloonPos", {0, -250}}};
    Play({Node("DialogSetup", {{"name", "A"}, {"dialogId", "A"}}), Line("A", 0, -1, tip)}, true);
    EXPECT_EQ(Said(), "A_line_0");
    EXPECT_TRUE(Screen().GetInChildren<DialogManagerSelector>()->tutorialArrow->ActiveInHierarchy());
    TapAnywhere();
    Tap(ButtonNamed("BtnPlay"));
    PressBack();
    EXPECT_EQ(Said(), "A_line_0");
    EXPECT_EQ(Front(), "");
    // The tap does two things: it ends the lesson, and it still reaches the button, which opens
    // its popup.
    TapOn("BtnTasks");
    EXPECT_EQ(Front(), "TasksPopup");
    EXPECT_EQ(OpenSteps(), "Sign");
}

TEST_F(ConversationTest, ALineThatWaitsForItsTargetEndsWithTheMap) {
    Play({Node("DialogSetup", {{"name", "A"}}), Line("A", 0, -1, {{"target", "Nowhere"}})});
    EXPECT_EQ(Said(), "");
    Engine::LoadScene("Game");
    Settle();
    // The target turns up after the map was loaded anew. A line still waiting from the old map
    // would now show itself.
    Engine::NewObject("Late")->AddComponent<UniqueId>()->uniqueId = "Nowhere";
    Settle();
    EXPECT_FALSE(Screen().Host()->ActiveSelf());
    EXPECT_FALSE(Screen().DoneWriting());
}

TEST_F(ConversationTest, NotesOfALineNameItsFaces) {
    OpenBundles();
    const DialogInfo::DialogLines line{.expression1 = {"Cast/Expressions/sad"}};
    EXPECT_TRUE(line.GetExpression(1).ends_with("sad"));
    // Slots -1 and 4 lie outside the four slots, and slot 0 has no expression set. They fall back
    // to the same default.
    for (const int slot : {-1, 0, 4}) EXPECT_EQ(line.GetExpression(slot), "default");
}
