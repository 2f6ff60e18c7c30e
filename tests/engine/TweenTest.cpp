/*
 * Checks when tweens start, write, call back and end. A call such as MoveLocal returns a handle on
 * which options are chained, and nothing moves until Game::Frame, Frames or RunFor advances the
 * time; only killing with true finishes a tween on the spot. The fixture provides one fresh object
 * for each test, and several tests end by checking that no tween is left behind.
 */
#include "engine/tween/Tween.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"

namespace Engine {

namespace {

// Holds a routine that stays suspended until its tween ends in whatever way: killed, or left
// without its target. The routine keeps its own copy of the handle, which follows the same tween.
class Waiter : public Component {
public:
    bool resumed = false;
    Routine WaitFor(Tween tween) {
        co_await tween;
        resumed = true;
    }

private:
    BOOST_DESCRIBE_CLASS(Waiter, (Component), (), (), ())
};
REGISTER_CLASS(Waiter)

class TweenTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        object = NewObject("Tile");
    }
    void TearDown() override { Game::ResetAll(); }

    Ref<SceneObject> object;
};

TEST_F(TweenTest, RunsFromWhereItBeginsToExactlyItsEnd) {
    std::string said;
    const Tween tween = MoveLocal(object, {3, 1, 0.1f}, 0.5f)
                            .SetDelay(0.2f)
                            .OnPlay([&] { said += "play "; })
                            .OnComplete([&] { said += "complete "; })
                            .OnKill([&] { said += "kill"; });
    EXPECT_FALSE(tween.IsPlaying());
    object->SetLocalPosition({1, 1, 1});  // counts, since the tween still waits
    Game::RunFor(0.21f);
    // The delay of 0.2 is just over, so x has barely left 1. Had the start been taken when the
    // tween was made, x would still be near 0.
    EXPECT_TRUE(tween.IsPlaying());
    EXPECT_GT(object->LocalPosition().x, 1);
    EXPECT_LT(object->LocalPosition().x, 1.5f);
    Game::RunFor(0.6f);
    EXPECT_EQ(object->LocalPosition(), Vector3(3, 1, 0.1f));
    EXPECT_EQ(said, "play complete kill");
    EXPECT_FALSE(tween.IsActive());
}

TEST_F(TweenTest, NeverCompletesInsideTheCallThatStartsIt) {
    int done = 0;
    ScaleTo(object, 0, 0).OnComplete([&] {
        done++;
        // Started inside a completion, a tween of no length still waits for the next frame;
        // otherwise done would already be 2 at the check below.
        ScaleTo(object, 2, 0).OnComplete([&] { done++; });
        EXPECT_EQ(done, 1);
    });
    EXPECT_EQ(object->LocalScale(), One);
    Game::Frame(0.01f);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(object->LocalScale(), Zero);
    Game::Frame(0.01f);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(object->LocalScale(), One * 2.0f);
}

TEST_F(TweenTest, PunchesAndShakesReturnExactly) {
    // Values like 0.1f and 0.7f pick up rounding errors when offsets are added and taken off
    // again, and the exact comparisons at the end would show them.
    object->SetLocalScale({0.1f, 0.7f, 1.3f});
    object->SetLocalPosition({0.3f, 0.1f, 7});
    const Quaternion rotation = FromEuler({10, 20, 30});
    object->SetLocalRotation(rotation);
    PunchScale(object, One, 0.3f, 10, 0.5f);
    ShakePosition(object, 0.3f, One);
    ShakeRotation(object, 0.3f, {0, 0, 20});
    Game::Frames(4);
    EXPECT_GT(object->LocalScale().x, 0.2f);
    EXPECT_NE(object->LocalPosition(), Vector3(0.3f, 0.1f, 7));
    EXPECT_NE(object->LocalRotation(), rotation);
    Game::RunFor(0.3f);
    EXPECT_EQ(object->LocalScale(), Vector3(0.1f, 0.7f, 1.3f));
    EXPECT_EQ(object->LocalPosition(), Vector3(0.3f, 0.1f, 7));
    EXPECT_EQ(object->LocalRotation(), rotation);

    ShakePosition(object, 0.3f, One);
    Game::Frames(4);
    // A shake around its remembered start would pull the object back to x 0.3, which is 4.7 away.
    // Staying within 2 shows that it swings around the new place.
    object->SetLocalPosition({5, 0, 7});
    Game::Frames(4);
    EXPECT_LT(Distance(object->LocalPosition(), {5, 0, 7}), 2);
    Game::RunFor(0.3f);
    EXPECT_EQ(object->LocalPosition(), Vector3(5, 0, 7)) << "moved in the middle of the shake";
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetAndLoudlyWhenKilled) {
    int calls = 0;
    const auto count = [&] { calls++; };
    SceneObject* waiting = NewObject("Waiter");
    Waiter* waiter = waiting->AddComponent<Waiter>();

    const Tween orphan = MoveLocal(object, One, 1).OnComplete(count).OnKill(count);
    StartRoutine(waiter, waiter->WaitFor(orphan));
    Game::Frame(0.1f);
    // With its target gone the tween ends without calling anyone, yet the routine that waits for
    // it must go on, or it would hang for ever.
    DestroyNow(object);
    Game::Frames(2);
    EXPECT_EQ(calls, 0);
    EXPECT_TRUE(waiter->resumed);
    EXPECT_FALSE(MoveLocal(object, One, 1).OnComplete(count).IsActive());

    const Tween left = MoveLocal(waiting, One, 1).OnComplete([&] { ADD_FAILURE(); }).OnKill(count);
    waiter->resumed = false;
    StartRoutine(waiter, waiter->WaitFor(left));
    // A plain kill calls OnKill but not OnComplete, and leaves the object where it is.
    left.Kill();
    EXPECT_EQ(calls, 1);
    Game::Frame(0.1f);
    EXPECT_TRUE(waiter->resumed);
    EXPECT_EQ(waiting->LocalPosition(), Zero);

    const Tween jumping = MoveLocal(waiting, One, 1).SetDelay(3).OnComplete(count);
    // Killing with true jumps to the end even from within the delay and counts as completing, so
    // calls goes from 1 to 2.
    jumping.Kill(true);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(waiting->LocalPosition(), One);

    // It may end itself from its own update.
    Tween own;
    // The update captures the handle by reference, so the variable has to exist before the tween
    // and outlive its first frame.
    own = Value(0.0f, 1, 1, [&](float) { own.Kill(); }).OnKill(count);
    Game::Frames(3);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, TheOneStartedLastWritesLastAndLateOnesAfterAll) {
    // All three end in the same frame: position (1, 1, 1), then x 2, then x 5 from the late one,
    // although it started first. Moving x alone leaves y and z at 1.
    MoveLocalX(object, 5, 0).SetLate();
    MoveLocal(object, {1, 1, 1}, 0);
    MoveLocalX(object, 2, 0);
    Game::Frame(0.01f);
    EXPECT_EQ(object->LocalPosition(), Vector3(5, 1, 1));
}

TEST_F(TweenTest, Loops) {
    int done = 0;
    // Yoyo counts each direction as a loop, so two go from 1 to 3 and back, with a single
    // completion at the end. Incremental starts each loop where the last one ended, so three loops
    // of 1 reach 3.
    ScaleTo(object, 3, 0.1f).SetLoops(2, LoopKind::Yoyo).OnComplete([&] { done++; });
    MoveLocalX(object, 1, 0.1f).SetEase(Ease::Linear).SetLoops(3, LoopKind::Incremental);
    const Tween endless = MoveLocalY(object, 1, 0.1f).SetLoops(-1);
    Game::RunFor(0.1f);
    EXPECT_GT(object->LocalScale().x, 2.5f);
    Game::RunFor(0.3f);
    EXPECT_EQ(object->LocalScale(), One);
    EXPECT_EQ(done, 1);
    EXPECT_NEAR(object->LocalPosition().x, 3, 1e-5f);
    EXPECT_TRUE(endless.IsActive());
    KillAll(object);
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, SequencesKeepTheirOrder) {
    std::string said;
    const auto say = [&](const char* what) { return [&said, what] { said += what; }; };
    object->SetLocalScale(0.0f);
    // Without the delay, a comes at 0, the scale ends at 0.15 and the joined move at 0.05, hence c
    // before b. The gap lasts until 0.25 and the punch until 0.45, then comes d. Duration leaves
    // the delay of 0.1 out.
    const Sequence sequence = StartSequence()
                                  .Call(say("a"))
                                  .Append(ScaleTo(object, 1, 0.15f).OnComplete(say("b")))
                                  .Join(MoveLocalX(object, 4, 0.05f).OnComplete(say("c")))
                                  .Interval(0.1f)
                                  .Append(PunchScale(object, One * 0.35f, 0.2f, 1, 0.5f))
                                  .Call(say("d"));
    sequence.SetDelay(0.1f).OnComplete(say("e"));
    EXPECT_NEAR(sequence.Duration(), 0.45f, 1e-5f);
    Game::RunFor(0.08f);
    EXPECT_EQ(said, "");
    Game::RunFor(0.2f);
    EXPECT_EQ(said, "acb");
    EXPECT_EQ(object->LocalScale(), One);
    Game::RunFor(0.15f);
    EXPECT_GT(object->LocalScale().x, 1.1f);  // the punch began at the new scale
    Game::RunFor(0.2f);
    EXPECT_EQ(said, "acbde");
    EXPECT_EQ(object->LocalScale(), One);

    // Killed at its end, it still does everything, inside the call.
    said.clear();
    StartSequence().Append(MoveLocalX(object, 9, 1)).Call(say("x")).OnComplete(say("y")).Kill(true);
    EXPECT_EQ(said, "xy");
    EXPECT_EQ(object->LocalPosition().x, 9);

    // Repeated, it begins again from where its parts began.
    StartSequence().Append(MoveLocalX(object, 10, 0.1f)).Call(say("z")).SetLoops(3);
    Game::RunFor(0.12f);
    // The second round is 0.02 old, so x is near 9 again. A round that began at the 10 already
    // reached would have nowhere to go.
    EXPECT_LT(object->LocalPosition().x, 9.8f);
    Game::RunFor(0.3f);
    EXPECT_EQ(said, "xyzzz");
    EXPECT_EQ(object->LocalPosition().x, 10);
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, PathsBeginAtTheirFirstPointAndKeepAnEvenPace) {
    // The legs are 1 and 3 long. Half the time covers 2 of the 4 units, which is one unit up the
    // second leg, at (2, 1); equal time for each leg would give (2, 0).
    Path(object, {{1, 0, 0}, {2, 0, 0}, {2, 3, 0}}, 1).SetEase(Ease::Linear);
    Game::Frame(0.0001f);
    EXPECT_NEAR(object->Position().x, 1, 0.01f);
    Game::RunFor(0.5f);
    EXPECT_NEAR(object->Position().x, 2, 0.01f);
    EXPECT_NEAR(object->Position().y, 1, 0.1f);
    Game::RunFor(0.6f);
    EXPECT_EQ(object->Position(), Vector3(2, 3, 0));

    Path(object, {{0, 0, 0}, {1, 1, 0}, {2, 0, 0}}, 1, PathKind::CatmullRom).SetEase(Ease::Linear);
    Game::RunFor(0.5f);
    EXPECT_NEAR(object->Position().x, 1, 0.05f);
    EXPECT_NEAR(object->Position().y, 1, 0.05f);
}

TEST_F(TweenTest, EasesAndCurvesMeetTheirEnds) {
    // Relies on the order of the enum: the in, out and combined form of each family follow one
    // another, from InSine to InBounce. A new family must keep to it.
    for (int i = int(Ease::InSine); i <= int(Ease::InBounce); i += 3) {
        const Ease in = Ease(i), out = Ease(i + 1), both = Ease(i + 2);
        for (const Ease ease : {in, out, both}) {
            EXPECT_EQ(EaseValue(ease, 0), 0) << NameOf(ease);
            EXPECT_EQ(EaseValue(ease, 1), 1) << NameOf(ease);
        }
        for (float t = 0.001f; t < 1; t += 0.0555f) {
            // Out is in turned round, so in at 0.25 equals 1 minus out at 0.75; the combined form
            // mirrors itself around the middle.
            EXPECT_NEAR(EaseValue(in, t), 1 - EaseValue(out, 1 - t), 1e-3f) << NameOf(in) << t;
            EXPECT_NEAR(EaseValue(both, t), 1 - EaseValue(both, 1 - t), 1e-3f) << NameOf(both) << t;
        }
        EXPECT_NEAR(EaseValue(both, 0.001f), 0, 0.05f) << NameOf(both);
    }

    // A number is read as a constant, a name as an ease, and pairs of time and value as keys. Each
    // curve is also written to JSON and read again, and both must agree, even outside the keys.
    const auto read = [](const char* text) {
        Curve curve;
        const Json json = ParseJson(text);
        ReadValue(&curve, TypeOf<Curve>(), json);
        Curve again;
        ReadValue(&again, TypeOf<Curve>(), ValueToJson(&curve, TypeOf<Curve>()));
        for (float t = -1; t < 4; t += 0.25f) EXPECT_NEAR(curve.Evaluate(t), again.Evaluate(t), 1e-5f) << text;
        return curve;
    };
    EXPECT_EQ(read("0.5").Evaluate(7), 0.5f);
    EXPECT_EQ(read("\"OutQuad\"").Evaluate(0.5f), EaseValue(Ease::OutQuad, 0.5f));
    const Curve keys = read("[[0, 1], [1, 3], [2, 0]]");
    EXPECT_EQ(keys.Evaluate(-1), 1);
    EXPECT_EQ(keys.Evaluate(1), 3);
    EXPECT_EQ(keys.Evaluate(5), 0);
    // Just past the highest key the curve may not swing above it.
    EXPECT_LE(keys.Evaluate(1.1f), 3);
    EXPECT_NEAR(Curve::Linear(0, 0, 2, 4).Evaluate(0.5f), 1, 1e-5f);
    EXPECT_THROW(read("\"Sideways\""), std::exception);
}

}  // namespace
}  // namespace Engine
