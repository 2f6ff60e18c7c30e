// One frame and one run of the program: what comes after what, and that it can begin anew.
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"

namespace Engine {
namespace {

// What the witnesses write, in order. It is shared by the whole file, and each test compares it as
// one string.
std::string said;

// Takes part in everything that happens in a frame.
class Witness : public Component {
public:
    void OnStart() override { said += "start "; }
    void OnFixedUpdate() override { said += "fixed "; }
    void OnUpdate() override { said += "update "; }
    void OnLateUpdate() override { said += "late "; }
    void OnDestroy() override { said += "destroy "; }
    void OnApplicationPause(bool paused) override { said += paused ? "pause " : "back "; }
    void OnApplicationQuit() override { said += "quit "; }
    // The routines wait before they write, so a word appears only once the awaited moment has
    // come, not when the routine is started.
    Routine Steps() {
        while (true) {
            co_await NextFixedStep{};
            said += "step ";
        }
    }
    Routine Frames() {
        while (true) {
            co_await NextFrame{};
            said += "frame ";
        }
    }
    Routine Ends() {
        while (true) {
            co_await EndOfFrame{};
            said += "end ";
        }
    }
    BOOST_DESCRIBE_CLASS(Witness, (Component), (), (), ())
};

// These two have no behaviour. What matters is how they are registered at the end of the file:
// Helper as single, Helped as requiring Helper.
class Helper : public Component {
    BOOST_DESCRIBE_CLASS(Helper, (Component), (), (), ())
};
class Helped : public Component {
    BOOST_DESCRIBE_CLASS(Helped, (Component), (), (), ())
};

class FrameTest : public testing::Test {
protected:
    void SetUp() override {
        // The reset comes before the clearing, because witnesses left over from before may write
        // their destroy during it.
        Game::ResetAll();
        said.clear();
    }
    void TearDown() override { Game::ResetAll(); }
};

TEST_F(FrameTest, GoesInItsOrder) {
    auto* witness = NewObject("Witness")->AddComponent<Witness>();
    StartRoutine(witness, witness->Steps());
    StartRoutine(witness, witness->Frames());
    StartRoutine(witness, witness->Ends());
    // Lasts longer than both frames together, 0.04 + 0.01 of 0.06 seconds, so it still speaks in
    // the second one.
    Value(0.0f, 1, 0.06f, [](float) { said += "tween "; });
    // 0.04 seconds make two fixed steps, each followed at once by the routine that waits for it.
    // The second frame, of 0.01 seconds, makes none.
    Game::Frame(0.04f);
    EXPECT_EQ(said, "start fixed step fixed step update frame tween late end ");
    said.clear();
    // What a frame makes is started before its late phase, and what its end makes before it is drawn.
    Value(0.0f, 1, 0, [](float) { NewObject("New")->AddComponent<Witness>(); });
    // The object isn't gone at once: it still has its update, its routine and its late phase. It
    // is destroyed before the end of the frame, which is why no "end" follows.
    Destroy(witness->Host());
    Game::Frame(0.01f);
    EXPECT_EQ(said, "update frame tween start late late destroy ");
}

TEST_F(FrameTest, PauseAndQuitReachThoseWhoShouldKnow) {
    NewObject("On")->AddComponent<Witness>();
    SceneObject* off = NewObject("Off");
    off->AddComponent<Witness>();
    // Switched off before any frame has run. It misses the pause, but it must hear of the quit and
    // be destroyed like the other. Nobody writes "start", since no frame takes place.
    off->SetActive(false);
    Game::Pause(true);
    Game::End();
    EXPECT_EQ(said, "pause quit quit destroy destroy ");
}

TEST_F(FrameTest, AClassMayNeedAnotherAndAllowOneOnly) {
    const Log::Capture log;
    SceneObject* object = NewObject("One");
    // Adding Helped brings in the Helper it requires, and puts it first, so that it is there when
    // Helped begins.
    object->AddComponent<Helped>();
    ASSERT_EQ(object->Components().size(), 2u);
    EXPECT_EQ(object->Components()[0], object->Get<Helper>());
    // A second one of a single class is refused with a null pointer and one logged error. The
    // object keeps the one it has.
    EXPECT_EQ(object->AddComponent<Helper>(), nullptr);
    EXPECT_EQ(log.Errors(), 1);
}

// A small game of chance, in which order and time matter.
std::string PlayOnce(float frame) {
    // The order matters: the reset may make old witnesses write, so the text is cleared after it,
    // and the seed is set before the first delay is drawn.
    Game::ResetAll();
    Random::Seed(7);
    said.clear();
    for (int i = 0; i < 5; i++) {
        auto* witness = NewObject("Witness")->AddComponent<Witness>();
        // The delays are below 0.2 seconds, so the calls are due before the loop ends at 0.3. Each
        // one draws its number when it fires, so a changed order of calls would also change who
        // gets which number.
        After(witness, Random::Float(0, 0.2f), [witness] {
            said += std::to_string(Random::Int(0, 100)) + " ";
            Destroy(witness->Host());
        });
    }
    while (Time::Now() < 0.3f) Game::Frame(frame);
    return said;
}

TEST_F(FrameTest, AResetGivesTheSameGameAgain) {
    // Runs are compared with a run of the same frame length only. The text holds an "update" for
    // each frame, so different lengths can't give the same text.
    for (const float frame : {1.0f / 60, 1.0f / 144, 0.1f}) {
        const std::string first = PlayOnce(frame);
        EXPECT_EQ(PlayOnce(frame), first);
    }
    // Leaves a changed time scale and a pending quit behind on purpose, so that the reset has
    // something to undo besides the objects and the time of the last run.
    Time::SetScale(0.5f);
    Game::Quit();
    Game::ResetAll();
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Time::Now(), 0);
    EXPECT_FALSE(Game::IsQuitting());
    EXPECT_TRUE(Scenes().empty());
    EXPECT_EQ(Tweens::Count(), 0);
}

}  // namespace
}  // namespace Engine

// The registrations stand outside the namespace and so use full names. The single and required
// options are what the test of Helper and Helped relies on.
REGISTER_CLASS(Engine::Witness)
REGISTER_CLASS(Engine::Helper, .Single())
REGISTER_CLASS(Engine::Helped, .Requires<Engine::Helper>())
