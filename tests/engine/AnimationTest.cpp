/*
 * Drives clips, state graphs and film players through small worlds built in memory or from JSON
 * files, and compares poses and event texts after a known number of frames. The fixture resets the
 * game around each test and provides a Popup with an Icon child and a Listener, which clips reach
 * by name: tracks write its numbers, events call its methods, and the texts gather in one static
 * string. Run steps an eighth of a second at a time, which floats hold exactly, so many poses are
 * compared without a tolerance.
 */
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/animation/VideoPlayer.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/tween/Tween.h"

namespace Engine {

namespace {

// Stands at the receiving end of clips. The describe macro below makes its members known by name
// at run time, so a new member that a clip should reach has to be listed there too.
class Listener : public Component {
public:
    // Belongs to the class and outlives each Listener, so SetUp must empty it. Texts are joined
    // without a separator, which shows both the order and the number of calls.
    static inline std::string heard;
    int count = 0;
    float level = 0;

    void Hear(std::string what) { heard += what; }
    // Switches off the whole object from within a clip's event, while the player on that same
    // object is still at work.
    void Silence() { Host()->SetActive(false); }

private:
    BOOST_DESCRIBE_CLASS(Listener, (Component), (Hear, Silence), (), (count, level))
};
REGISTER_CLASS(Listener)

class AnimationTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Listener::heard.clear();
        object = NewObject("Popup");
        icon = NewObject("Icon", object);
        listener = object->AddComponent<Listener>();
    }
    void TearDown() override { Game::ResetAll(); }

    static Clip* MakeClip(const char* text) {
        Clip* clip = CreateAsset<Clip>();
        Populate(*clip, ParseJson(text));
        return clip;
    }

    // Frames that every clip length here is a multiple of.
    static void Run(int frames) { Game::Frames(frames, 0.125f); }

    SceneObject* object = nullptr;
    SceneObject* icon = nullptr;
    Listener* listener = nullptr;
};

// The track for "Nobody/Here" names an object that does not exist; the other tracks must play on
// regardless.
TEST_F(AnimationTest, PlaysMembersOfChildrenAndCallsEventsOnceInOrder) {
    ClipPlayer* player = object->AddComponent<ClipPlayer>();
    player->AddClip(MakeClip(R"({"tracks": {
        "scale": [[0, 0], [0.5, 1.2, "Linear"], [1, 1]],
        "Icon: position.x": [[0, 2], [1, 4, "Linear"]],
        "Icon: scale": [[0, 1], [1, [2, 3, 1], "Linear"]],
        "Icon: active": [[0, true], [0.5, false]],
        "Listener.level": [[0, 0], [1, 8, "Linear"]],
        "Nobody/Here: scale": [[0, 1]]},
        "events": [[0, "Hear", "a"], [0.5, "Hear", "b"], [0.5, "Hear", "c"], [1, "Hear", "d"]]})"),
                    "Show");
    icon->SetLocalPosition({0, 7, 0});

    EXPECT_FALSE(player->Play("Nothing"));
    EXPECT_TRUE(player->Play("Show"));
    // Two frames make 0.25 s. The scale is then half way to its key at 0.5, so 0.6, and the icon's
    // x is 2 + 2 * 0.25 = 2.5. Its y keeps the 7 set above, since the track names only x.
    Run(2);
    EXPECT_NEAR(object->LocalScale().y, 0.6f, 1e-5f);
    EXPECT_EQ(icon->LocalPosition(), Vector3(2.5f, 7, 0));
    EXPECT_EQ(icon->LocalScale(), Vector3(1.25f, 1.5f, 1));  // one number counts for all sides
    EXPECT_EQ(listener->level, 2);
    EXPECT_EQ(Listener::heard, "a");
    ScaleTo(object, 9, 10);  // what a clip names is the clip's
    // Now at exactly 0.5 s: b and c share this moment and must come in the order in which they are
    // written.
    Run(2);
    EXPECT_EQ(object->LocalScale(), Vector3(1.2f, 1.2f, 1.2f));
    EXPECT_FALSE(icon->ActiveSelf());
    EXPECT_EQ(Listener::heard, "abc");
    // The tween lasts 10 s and would outlive the clip, so it has to go before the final scale is
    // checked.
    KillAll(object);
    Run(4);
    EXPECT_EQ(object->LocalScale(), One);
    EXPECT_EQ(icon->LocalPosition().x, 4);
    EXPECT_EQ(Listener::heard, "abcd");
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(player->State("Show")->NormalizedTime(), 1);

    // Backwards, after a delay that counts as playing, and without a word to who is disabled.
    listener->SetEnabled(false);
    ClipState* state = player->State("Show");
    state->SetSpeed(-1);
    // Half a second beyond the end, at speed -1, makes a delay. After 3 frames the time is 1.5 -
    // 0.375 = 1.125, still past the last key, so x stays 4. After 12 frames it reaches 0 and the
    // clip ends on its first keys.
    state->SetTime(state->Length() + 0.5f);
    player->Play("Show");
    Run(3);
    EXPECT_TRUE(player->IsPlaying("Show"));
    EXPECT_EQ(icon->LocalPosition().x, 4);
    Run(9);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(object->LocalScale(), Zero);
    EXPECT_EQ(Listener::heard, "abcd");
}

// After 9 frames, 1.125 s, the loop of 0.5 s has gone round 2.25 times: x is a quarter of 4, and
// the events fell at 0, 0.25, 0.5, 0.75 and 1 s.
TEST_F(AnimationTest, LoopsFadeAndStopWithTheirObject) {
    ClipPlayer* player = object->AddComponent<ClipPlayer>();
    player->AddClip(
        MakeClip(R"({"loop": true, "length": 0.5, "tracks": {"position": [[0, [0, 1]], [0.5, [4, 1], "Linear"]]},
                                 "events": [[0, "Hear", "x"], [0.25, "Hear", "y"]]})"),
        "Walk");
    player->AddClip(MakeClip(R"({"tracks": {"position": [[0, [8, 1]], [1, [8, 1]]]}, "events": [[0.125, "Silence"]]})"),
                    "Rest");
    player->Play();
    Run(9);
    EXPECT_NEAR(player->State("Walk")->NormalizedTime(), 2.25f, 1e-5f);
    EXPECT_NEAR(object->LocalPosition().x, 1, 1e-4f);
    EXPECT_EQ(Listener::heard, "xyxyx");

    player->CrossFade("Rest", 0.5f);
    // One frame is a quarter of the fade. Walk has moved on to x = 2 and Rest holds 8, so the mix
    // lies strictly between the two.
    Run(1);
    EXPECT_GT(object->LocalPosition().x, 2);
    EXPECT_LT(object->LocalPosition().x, 8);
    // The clip's event switched the object off, and with it what played.
    EXPECT_FALSE(object->ActiveSelf());
    EXPECT_FALSE(player->IsPlaying());
    object->SetActive(true);
    Run(1);
    EXPECT_EQ(player->State("Walk")->NormalizedTime(), 0.25f);  // plays automatically again
}

// Covers what remains of a clip after its end: it can be set back and go on, and its last pose
// still counts as the start of a fade.
TEST_F(AnimationTest, EndedClipsCanBeRewoundAndFadedFrom) {
    ClipPlayer* player = object->AddComponent<ClipPlayer>();
    player->AddClip(MakeClip(R"({"tracks": {"position.x": [[0, 0], [0.25, 4, "Linear"]]}})"), "Hop");
    player->AddClip(MakeClip(R"({"loop": true, "tracks": {"position.x": [[0, 8], [1, 8]]}})"), "Idle");
    const auto x = [&] { return object->LocalPosition().x; };
    ClipState* hop = player->CrossFade("Hop", 0);
    Run(3);
    // Hop lasts 0.25 s and is over after 3 frames. Setting its time back is enough to make it run
    // again, without another Play: one frame later it is half way, at 2.
    hop->SetNormalizedTime(0);
    Run(1);
    EXPECT_EQ(x(), 2);
    Run(2);
    EXPECT_EQ(hop->NormalizedTime(), 1);

    player->CrossFade("Idle", 0.5f);
    Run(2);
    EXPECT_EQ(x(), 6) << "half way from where the hop ended";
    Run(2);

    // Hop ends after a quarter of this fade, yet its last pose must keep gaining weight: at 0.5 s
    // the mix is 8 * 0.5 + 4 * 0.5 = 6. Only when the fade is complete does the player stop.
    player->CrossFade("Hop", 1);
    Run(4);
    EXPECT_EQ(x(), 6) << "a clip that is shorter than its fade goes on fading in";
    Run(4);
    EXPECT_EQ(x(), 4);
    EXPECT_FALSE(player->IsPlaying());

    // The same clip is both sides of the fade. After one frame its new run is at 2 with a weight
    // of 0.25, against the old end at 4: 4 * 0.75 + 2 * 0.25 = 3.5.
    player->CrossFade("Hop", 0.5f);
    Run(1);
    EXPECT_EQ(x(), 3.5f) << "it fades in over its own end";
}

// The first replacement is found while the clip plays. The second arrives after the clip has
// ended, and there Rebind is called before the frame that must give it the final pose.
TEST_F(AnimationTest, ANewBodyMovesOnWhereTheOldOneWas) {
    ClipPlayer* player = object->AddComponent<ClipPlayer>();
    player->AddClip(MakeClip(R"({"tracks": {"Icon: position.x": [[0, 0], [1, 8, "Linear"]]}})"), "Walk");
    player->Play();
    Run(1);
    DestroyNow(icon);
    icon = NewObject("Icon", object);
    Run(1);
    EXPECT_EQ(icon->LocalPosition().x, 2);

    DestroyNow(icon);
    Run(9);
    icon = NewObject("Icon", object);
    player->Rebind();
    Run(1);
    EXPECT_EQ(icon->LocalPosition().x, 8);
}

TEST_F(AnimationTest, IsNeverDrawnUnposed) {
    ClipPlayer* player = object->AddComponent<ClipPlayer>();
    player->AddClip(MakeClip(R"({"tracks": {"scale": [[0, 0], [1, 1]]}})"), "Show");
    // Started after this frame's animation step.
    struct Starter {
        static void Go(ClipPlayer* player) { player->Play("Show"); }
    };
    // A late tween of no length completes within the same frame, and its callback starts the clip.
    // The first key must still be applied before that frame is over, or the Popup would show at
    // its former scale.
    ScaleTo(icon, 1, 0).SetLate().OnComplete([player] { Starter::Go(player); });
    Game::Frame(0.01f);
    EXPECT_EQ(object->LocalScale(), Zero);
}

TEST_F(AnimationTest, AStateMachineFollowsItsTriggers) {
    Clip* idle = MakeClip(R"({"loop": true, "length": 1, "tracks": {"position.x": [[0, 0]]}})");
    Clip* open = MakeClip(
        R"({"length": 0.5, "tracks": {"position.x": [[0, 1], [0.5, 2, "Linear"]]}, "events": [[0.5, "Hear", "open"]]})");
    StateGraph* graph = CreateAsset<StateGraph>();
    ReadOptions options;
    // Turns the names in the JSON into clips. Whatever is not "idle" becomes the open clip, so a
    // misspelt name would go unnoticed here.
    options.reference = [&](const std::string& name, const ClassInfo&) -> Object* {
        return name == "idle" ? idle : open;
    };
    Populate(static_cast<Object*>(graph), ClassOf<StateGraph>(), ParseJson(R"({"layers": [{"states": {
            "Idle": {"clip": "idle"}, "Open": {"clip": "open", "speed": 2}, "Opened": {}, "Closed": {"clip": "open", "speed": -1}},
        "transitions": [
            {"from": "Idle", "to": "Open", "when": ["Open", "!Locked"]},
            {"from": "Open", "to": "Opened", "after": 1},
            {"from": "*", "to": "Closed", "when": ["Close"]}]}]})"),
             options);
    StateMachine* machine = object->AddComponent<StateMachine>();
    machine->SetGraph(graph);
    EXPECT_EQ(machine->CurrentState(), "Idle");
    EXPECT_EQ(machine->CurrentLength(), 1);

    // No transition asks for this trigger, and setting it must do no harm.
    machine->SetTrigger("Unheard of");
    machine->SetBool("Locked", true);
    machine->SetTrigger("Open");
    Run(3);
    EXPECT_EQ(machine->CurrentState(), "Idle");
    machine->SetBool("Locked", false);  // the trigger has waited
    // The conditions are now met, but a disabled machine must not move on. The trigger has to
    // survive this pause as well.
    machine->SetEnabled(false);
    Run(1);
    EXPECT_EQ(machine->CurrentState(), "Idle");
    machine->SetEnabled(true);
    // Changing state and advancing happen in one frame: 0.125 s at speed 2 is 0.25 s into the clip
    // of 0.5 s, so x is 1.5. The length of 0.25 likewise counts the speed.
    Run(1);
    EXPECT_EQ(machine->CurrentState(), "Open");
    EXPECT_EQ(machine->CurrentLength(), 0.25f);
    EXPECT_EQ(object->LocalPosition().x, 1.5f);
    // Opened has no clip, so the last pose of Open, x = 2, stays.
    Run(2);
    EXPECT_EQ(machine->CurrentState(), "Opened");
    EXPECT_EQ(object->LocalPosition().x, 2);
    EXPECT_EQ(Listener::heard, "open");

    machine->SetTrigger("Close");
    // With a negative speed the state begins at the clip's end: 0.5 - 0.25 = 0.25 s, which is x =
    // 1.5 again.
    Run(2);
    EXPECT_EQ(machine->CurrentState(), "Closed");
    EXPECT_EQ(object->LocalPosition().x, 1.5f);
    // Switching off and on takes the machine back to its first state, and with it to that state's
    // pose.
    object->SetActive(false);
    object->SetActive(true);
    Run(1);
    EXPECT_EQ(machine->CurrentState(), "Idle");
    EXPECT_EQ(object->LocalPosition().x, 0);
}

TEST_F(AnimationTest, IsAuthoredAsText) {
    const TemporaryFolder folder;
    const auto write = [&](const std::string& name, const std::string& text) { Files::Write(folder / name, text); };
    write("Chest/Open.json",
          R"({"class": "Clip", "tracks": {"Lid: rotation": [[0, 0], [0.25, 90]], "Lid: Listener.count": [[0, 3]]}})");
    write("Chest/Graph.json",
          R"({"class": "StateGraph", "layers": [{"states": {"Shut": {}, "Open": {"clip": "Chest/Open"}},
        "transitions": [{"from": "Shut", "to": "Open", "when": ["Open"]}]}]})");
    write("Chest/Chest.json", R"({"components": {"StateMachine": {"graph": "Chest/Graph"}},
        "children": [{"name": "Lid", "components": {"Listener": {}}}]})");
    write(
        "Film.json",
        R"({"components": {"ClipPlayer": {"clips": ["Chest/Open"]}}, "children": [{"name": "Lid", "components": {"Listener": {}}}]})");
    write("Cinema.json", R"({"components": {"VideoPlayer": {"film": "Film"}}})");
    write("Broken/Open.json", "{\"class\": \"Clip\",\n \"tracks\": {\"scale\": [[0, 1, \"Sideways\"]]}}");
    Resources::SetFolders({folder / ""});

    Log::Capture log;
    SceneObject* chest = Instantiate(LoadTemplate("Chest/Chest"));
    chest->Get<StateMachine>()->SetTrigger("Open");
    // Three frames pass the last key at 0.25 s. A single number for a rotation turns about z.
    Run(3);
    EXPECT_NEAR(chest->Find("Lid")->LocalEuler().z, 90, 1e-3f);
    EXPECT_EQ(chest->Find("Lid")->Get<Listener>()->count, 3);

    // A film ends with its clip; without one, the end still comes after the call.
    int ended = 0;
    VideoPlayer* cinema = Instantiate(Load<VideoPlayer>("Cinema"));
    VideoPlayer* empty = object->AddComponent<VideoPlayer>();
    for (VideoPlayer* player : {cinema, empty}) {
        // The counter is shared by both players, so its steps from 0 to 1 to 2 show which one has
        // ended: the player without a film after one frame, the other once its clip of 0.25 s is
        // over.
        player->OnEnd.Add(player, [&](VideoPlayer*) { ended++; });
        player->Play();
    }
    EXPECT_EQ(ended, 0);
    Run(1);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(cinema->IsPlaying());
    Run(3);
    EXPECT_EQ(ended, 2);
    // The message is only built when the check fails, so the first line is not looked up in an
    // empty log.
    EXPECT_EQ(log.Errors(), 0) << log.Lines()[0].text;

    Load<Clip>("Broken/Open");
    EXPECT_TRUE(log.Contains("Broken/Open.json:"));
    EXPECT_TRUE(log.Contains("unknown ease"));
}

}  // namespace
}  // namespace Engine
