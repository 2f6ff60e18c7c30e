/*
 * Leaves the characters to themselves on the map and checks where they walk and what they say,
 * then checks which outfits the wardrobe offers in which chapter. FreeWillTest writes the texts
 * and a story before the map opens: Arrival gathers everybody in the yard, First stays open until
 * a test completes it, and that starts Leaving, which ends at Second. WardrobeTest needs no
 * cut-scenes and picks its chapter through the savegame. Both read the outcome from the characters
 * and the UI, not from the scripts.
 */
#include <map>

#include "characters/skins/SkinData.h"
#include "engine/system/Format.h"
#include "engine/system/Random.h"
#include "flow/uikit/PositionTransfer.h"
#include "services/UniqueId.h"
#include "story/CastTest.h"
#include "story/camera/MapCamera.h"
#include "story/freewill/FreeWill.h"
#include "story/tasks/TaskNode.h"

namespace {

using Engine::Vector3;

// A day on the game's own map: everybody comes to the yard, and two tasks wait there, with a cut-scene between them.
class FreeWillTest : public CastTest {
protected:
    static constexpr Vector3 Middle{0, 0, -9};
    static constexpr Vector3 Gate{0, 0, -17};

    void SetUp() override {
        std::string texts = "KEY,ENGLISH\n";
        for (const std::string who : {"ODALIE", "MARLO", "BERTHE"}) {
            for (const std::string subject : {"YARD", "YARD_SIGN", "YARD_BENCHES", "YARD_FOUNTAIN"}) {
                // Keys look like MARLO_YARD_IDLE_COMMENT_0 or
                // MARLO_YARD_SIGN_IDLE_COMMENT_DAMAGED_0. Each text is its own key, so a bubble
                // shows which one was picked. Variant 2 is left out on purpose of the checks
                // below, which expect 0, 1 and 3 for the yard but 0 and 1 for what is damaged.
                const std::string key = who + "_" + subject + "_IDLE_COMMENT" + (subject == "YARD" ? "_" : "_DAMAGED_");
                for (const int variant : {0, 1, 3}) texts += Engine::Format("{0}{1},{0}{1}\n", key, variant);
            }
        }
        WriteContent("texts.csv", texts);
        const Steps arrival{Command("CharacterSetPosition", "Odalie", Middle),
                            Command("CharacterSetPosition", "Marlo", Middle + Vector3(2, 0, 0)),
                            Command("CharacterSetPosition", "Berthe", Middle + Vector3(-2, 0, 0)),
                            Command("CharacterSetPosition", "Piggy", Middle + Vector3(1, 0, -2))};
        // The last wait keeps the scene running for at least 42 in all, so a test can look at the
        // characters after 20 and still be inside it.
        const Steps leaving{Node("NodeWaitForSeconds", {{"seconds", 2}}), Command("CharacterMoveTo", "Odalie", Middle),
                            Command("CharacterMoveTo", "Marlo", Gate),
                            Node("CharacterUnloadNode", {{"characterRef", Reference("Cast/Berthe/Data")}}),
                            Node("NodeWaitForSeconds", {{"seconds", 40}})};
        WriteStory(
            {{{CutScene("Arrival", arrival), TaskStep("First", 0), CutScene("Leaving", leaving), TaskStep("Second")}}});
        // Seeded before the map opens, so that the random choices are the same in each run.
        Engine::Random::Seed(1);
        OpenMap();
        MapCamera::Main()->MoveToTarget(Middle, 0, 70, Engine::Ease::Linear);
    }
    static Json Command(const std::string& type, const std::string& who, Vector3 place) {
        return Node(type,
                    {{"characterRef", Reference(DataOf(who).assetGUID)}, {"worldPos", {place.x, place.y, place.z}}});
    }
    static float DistanceOf(const std::string& who, Vector3 place) {
        return Engine::Distance(OnMap(who)->Host()->Position(), place);
    }
};

TEST_F(FreeWillTest, SheWandersInTheTasksAreaAndEverybodyRemarksInTurnWithoutRepeatingThemselves) {
    const Engine::SceneObject& points = *UniqueIdManager::Find("Yard")->Find("PointsOfInterest");
    // The text each one showed in the frame before, empty for a closed bubble.
    std::map<std::string, std::string> saying;
    std::map<std::string, std::string> variants;  // as they were said, by speaker and subject
    // 6000 frames of 0.1 make 600 of game time, enough for the variants to come round several
    // times.
    for (int frame = 0; frame < 6000; frame++) {
        Engine::Game::Frame(0.1f);
        int speakers = 0;
        for (const std::string who : {"Odalie", "Marlo", "Berthe", "Piggy"}) {
            const Character& character = *OnMap(who);
            const std::string said = SaidBy(character);
            // A bubble counts when it is at full size, so one may shrink while the next one grows.
            if (!said.empty() && character.speechBubble->Host()->Child(0)->LocalScale().x == 1) speakers++;
            // Passes over a remark that is still standing and a bubble that has closed. The empty
            // text is stored as well, so the same remark said again later counts as new.
            if (std::exchange(saying[who], said) == said || said.empty()) continue;
            variants[said.substr(0, said.size() - 1)] += said.back();
            if (who != "Odalie") continue;
            // She has to be within 1 of a point. If it has a StandingPoint she must stand there
            // and name the point in her remark, as YARD_SIGN does; at a point without one any
            // remark will do.
            EXPECT_TRUE(std::ranges::any_of(points.Children(), [&](const Engine::SceneObject* point) {
                const Engine::SceneObject* standing = point->Find("StandingPoint");
                const bool isAbout = !standing || said.find(Engine::ToUpper(point->Name())) != std::string::npos;
                return isAbout && DistanceOf(who, (standing ? standing : point)->Position()) < 1;
            })) << said;
            for (const std::string other : {"Marlo", "Berthe", "Piggy"}) {
                EXPECT_GT(DistanceOf(other, character.Host()->Position()), 1) << said;
            }
        }
        ASSERT_LE(speakers, 1);
    }
    EXPECT_GE(variants["MARLO_YARD_IDLE_COMMENT_"].size(), 6u);
    EXPECT_GE(variants["ODALIE_YARD_SIGN_IDLE_COMMENT_DAMAGED_"].size(), 2u);
    for (const auto& [subject, said] : variants) {
        const std::string all = subject.ends_with("DAMAGED_") ? "01" : "013";
        // The variants are cut into full rounds: "013310" gives "013" and "310", and each must
        // hold all three. The same variant may end one round and begin the next, and an unfinished
        // round at the end is not checked.
        for (std::size_t i = 0; i + all.size() <= said.size(); i += all.size()) {
            EXPECT_TRUE(std::ranges::is_permutation(said.substr(i, all.size()), all)) << subject << said;
        }
    }
    EXPECT_LT(DistanceOf("Marlo", Middle + Vector3(2, 0, 0)), 0.1f);
    EXPECT_LT(DistanceOf("Piggy", Middle + Vector3(1, 0, -2)), 0.1f);
}

TEST_F(FreeWillTest, ACutSceneStopsItAllAndARestartFindsEverybodyWhereItLeftThem) {
    // Waits for a moment with a remark and a walk under way, so that the cut-scene has both to
    // break off.
    ASSERT_TRUE(Wait(600, [] { return !SaidBy(*OnMap("Marlo")).empty() && OnMap("Odalie")->IsWalking(); }));
    const Vector3 reached = OnMap("Odalie")->Host()->Position();
    Map().chapterSequencePlayer->GetOpenTaskWithId("First")->task.Complete(true);
    Settle(0.4f);
    // Leaving begins with a wait of 2, so after 0.4 no order to move has been given yet. She has
    // stopped because the scene began.
    EXPECT_LT(DistanceOf("Odalie", reached), 0.01f);
    EXPECT_TRUE(OnMap("Odalie")->IsIdle());
    const auto expectPlaces = [] {
        EXPECT_LT(DistanceOf("Odalie", Middle), 0.25f);
        EXPECT_LT(DistanceOf("Marlo", Gate), 0.25f);
        EXPECT_FALSE(OnMap("Berthe"));
    };
    ASSERT_TRUE(Wait(90, [] {
        // Checked each time the condition is asked, so a remark at any of these moments of the
        // scene fails the test.
        EXPECT_EQ(SaidBy(*OnMap("Odalie")) + SaidBy(*OnMap("Marlo")), "");
        return IsIdle();
    }));
    expectPlaces();
    EXPECT_TRUE(Wait(40, [] { return OnMap("Odalie")->IsWalking(); }));

    Relaunch();
    EXPECT_EQ(OpenSteps(), "Second");
    // She had begun to wander again before the relaunch, but is expected at the place the
    // cut-scene gave her.
    expectPlaces();
}

TEST_F(FreeWillTest, SheIsPutOnAStartingPointUnlessSheIsAboutAlready) {
    auto& will = *OnMap("Odalie")->Get<FreeWalk>();
    ASSERT_TRUE(Wait(10, [&] { return will.Enabled(); }));
    will.FindInitialPosition();
    EXPECT_LT(DistanceOf("Odalie", Middle), 0.1f);
    // While her FreeWalk is enabled the call leaves her where she is. Switched off, it moves her
    // to one of the starting points.
    will.SetEnabled(false);
    will.FindInitialPosition();
    EXPECT_TRUE(std::ranges::any_of(UniqueIdManager::Find("Yard")->Find("StartingPoints")->Children(),
                                    [](auto* start) { return DistanceOf("Odalie", start->Position()) < 0.1f; }));
    Map().chapterSequencePlayer->GetOpenTaskWithId("First")->task.Complete(true);
    Settle(20);
    will.FindInitialPosition();
    EXPECT_LT(DistanceOf("Odalie", Middle), 0.25f) << "a cut-scene has put her there";
}

TEST_F(FreeWillTest, ATapOnABubbleFindsItsSpeakerAndADragOnItMovesTheMap) {
    Settle(1.5f);
    if (!Front().empty()) PressBack();
    const Character& marlo = Place("Marlo", {12, 0, -9});
    marlo.speechBubble->Say("Over here", -1);
    Settle();
    const auto& transfer = *marlo.speechBubble->Get<PositionTransfer>();
    // Marlo stands so far to the side that his bubble is held at the edge of the screen. Without
    // that, the tap would have nothing to find.
    ASSERT_TRUE(transfer.Clamped());
    Tap(ButtonNamed("SpeechBubble"));
    Settle(1.6f);
    EXPECT_NEAR(Engine::MainCamera()->WorldToViewport(transfer.pivot->Position()).x, 0.5f, 0.02f);

    const float before = Engine::MainCamera()->Host()->Position().x;
    Engine::Vector2 finger = PlaceOf(ButtonNamed("SpeechBubble"));
    Engine::Input::SimulatePress(finger);
    for (int step = 0; step < 10; step++) {
        Engine::Game::Frames(1);
        Engine::Input::SimulateMove(finger += Engine::Vector2(20, 0));
    }
    // The finger goes 10 steps of 20 to the right and the map follows it, so the camera moves to
    // the left.
    EXPECT_LT(Engine::MainCamera()->Host()->Position().x, before - 1);
}

class WardrobeTest : public CastTest {
protected:
    void SetUp() override {
        Restart();
        WriteStory(std::vector<Chapter>(6, {{TaskStep("Any")}}));
    }
    void OpenWardrobeIn(int chapter) {
        Restart();
        Savegame::Current().currentChapter = chapter;
        OpenMap();
        // Popups that open with the map would cover the button, so they are closed one by one
        // first.
        for (Settle(2); !Front().empty();) PressBack();
        TapOn("OdalieSetSkin");
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_EQ(Front(), "SetOdalieSkinPopup");
    }
    static std::string Worn() {
        return LoadReferenced<CharacterData>(DataOf("Odalie"))->GetCurrentSkinData()->friendlyId;
    }
};

TEST_F(WardrobeTest, OutfitsComeWithTheChapters) {
    OpenWardrobeIn(1);
    EXPECT_FALSE(ButtonNamed("Work"));

    OpenWardrobeIn(2);
    EXPECT_FALSE(ButtonNamed("Evening"));
    TapOn("Work");
    // Soon can be tapped but not worn, so Work stays on.
    TapOn("Soon");
    EXPECT_EQ(Worn(), "Work");
    EXPECT_TRUE(ButtonNamed("Work")->Find("Selected")->ActiveSelf());
    EXPECT_FALSE(ButtonNamed("Railway")->Find("Selected")->ActiveSelf());

    OpenWardrobeIn(5);
    EXPECT_EQ(Worn(), "Work");
    EXPECT_FALSE(ButtonNamed("Soon"));
    TapOn("Evening");
    TapOn("ButtonDone");
    // One comparison for two results: Evening is worn and no popup is left in front.
    EXPECT_EQ(Worn() + Front(), "Evening");

    OpenWardrobeIn(4);
    // With Work on again, Evening must be offered in chapter 4 for having been worn once, not for
    // being worn now.
    TapOn("Work");
    OpenWardrobeIn(4);
    EXPECT_EQ(Worn(), "Work");
    EXPECT_TRUE(ButtonNamed("Evening") && !ButtonNamed("Soon")) << "what she has once worn is not still to come";
}

}  // namespace
