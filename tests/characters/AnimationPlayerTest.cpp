#include "characters/animation/AnimationPlayer.h"

#include "characters/Assured.h"
#include "engine/Time.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "services/AnimationEvents.h"
#include "services/ServicesTest.h"
#include "services/UniqueId.h"

namespace {

using Request = AnimationPlayer::PlayRequest;
using Mode = Request::InterruptMode;

// Every clip lasts a second and raises its object from 0 to 1. "Round" loops; "Reveal" switches a lamp on at its end.
class AnimationPlayerTest : public ServicesTest {
protected:
    void SetUp() override {
        for (const std::string name : {"In", "Once", "Round", "Out", "Next", "Reveal"}) {
            WriteContent(name + ".json",
                         std::string(R"({"class": "Clip", "tracks": {"position.y": [[0, 0], [1, 1]]})") +
                             (name == "Round" ? R"(, "loop": true)" : "") +
                             (name == "Reveal" ? R"(, "events": [[1, "ActivateObject", "Lamp"]]})" : "}"));
        }
        NewPlayer();
    }
    void NewPlayer() {
        player = Engine::NewObject("Thing")->AddComponent<AnimationPlayer>();
        diary = shown = "";
        start = Engine::Time::Now();
    }

    static Engine::Clip* Clip(const std::string& name) { return Engine::Load<Engine::Clip>(name); }
    static InLoopOutAnimation Only(const std::string& name) { return InLoopOutAnimation(Clip(name)); }
    void Note(const std::string& what) { diary += Engine::Format("{0} {1:F1}, ", what, Engine::Time::Now() - start); }
    Engine::Action Noting(const std::string& what) {
        return [this, what] { Note(what); };
    }
    // Notes each clip that begins.
    void Watch(float seconds) {
        for (int frame = 0; frame < int(seconds * 200); frame++) {
            for (const Engine::ClipState* state : player->Get<Engine::ClipPlayer>()->States()) {
                if (state->IsPlaying() && state->Time() < 0.008f && state->Name() != shown) Note(shown = state->Name());
            }
            Engine::Game::Frame(0.005f);
        }
    }

    AnimationPlayer* player = nullptr;
    std::string diary;
    std::string shown;
    float start = 0;
};

TEST_F(AnimationPlayerTest, ARequestLeadsInMakesItsPassesAndLeadsOut) {
    const struct {
        Request request;
        const char* expected;
    } cases[] = {
        {{.loopAnim = Only("Once"), .loops = 0}, "Once 0.0, done 1.0, "},
        {{.loopAnim = Only("Once"), .loops = 3}, "Once 0.0, done 3.0, "},
        {{.loopAnim = Only("Round"), .loops = 3, .speed = 2}, "Round 0.0, done 1.5, "},
        {{.loopAnim = {Clip("In"), Clip("Round"), Clip("Out")}, .loops = 2}, "In 0.0, Round 1.0, Out 3.0, done 4.0, "},
        {{.loopAnim = Only("Once"), .loops = Request::Endless}, "Once 0.0, "},
        {{.loopAnim = Only("Once"), .speed = 0}, "done 0.0, Once 0.0, "},
    };
    for (const auto& [request, expected] : cases) {
        NewPlayer();
        player->Play(request, false, Noting("done"));
        Watch(5);
        EXPECT_EQ(diary, expected);
    }
    EXPECT_TRUE(log.Contains("Once is not a looped animation"));
    EXPECT_FALSE(log.Contains("Round is not"));
}

TEST_F(AnimationPlayerTest, ANewRequestEndsTheOldOneInItsOwnWayAndOnlyItCallsBack) {
    const struct {
        Mode mode;
        float comesAt;
        const char* expected;
    } cases[] = {
        {Mode::Wait, 1.5f, "In 0.0, Round 1.0, Out 4.0, Next 5.0, second 6.0, "},
        {Mode::WaitNextLoopAndOut, 1.5f, "In 0.0, Round 1.0, Out 2.0, Next 3.0, second 4.0, "},
        {Mode::WaitLoopOut, 1.5f, "In 0.0, Round 1.0, Out 1.5, Next 2.5, second 3.5, "},
    };
    for (const auto& [mode, comesAt, expected] : cases) {
        NewPlayer();
        player->Play({.loopAnim = {Clip("In"), Clip("Round"), Clip("Out")}, .loops = 3}, false, Noting("first"));
        Watch(comesAt);
        player->Play({.loopAnim = Only("Once"), .interruptMode = Mode::Wait}, false, Noting("replaced"));
        player->Play({.loopAnim = Only("Next"), .interruptMode = mode}, false, Noting("second"));
        Watch(6);
        EXPECT_EQ(diary, expected);
    }

    // What leads in is never cut, but it may be all that is seen.
    for (const auto& [mode, end] :
         {std::pair{Mode::Immediate, "second 2.0, "}, {Mode::WaitNextLoopAndOut, "second 3.0, "}}) {
        NewPlayer();
        player->Play({.loopAnim = {Clip("In"), Clip("Round"), Clip("Out")}, .loops = 3}, false, Noting("first"));
        player->Play({.loopAnim = Only("Next"), .interruptMode = mode}, false, Noting("second"));
        Engine::Game::Frames(1000, 0.005f);
        EXPECT_EQ(diary, end);
    }
}

TEST_F(AnimationPlayerTest, AnInstantRequestShowsItsEndAndPassesOverItsEvents) {
    Engine::SceneObject* lamp = Engine::NewObject("Lamp");
    lamp->SetActive(false);
    lamp->AddComponent<UniqueId>()->uniqueId = "Lamp";
    player->Host()->AddComponent<AnimationEvents>();
    player->OnStopPlaying.Add(player, [this](const Request&) { Note("stop"); });

    player->Play({.loopAnim = Only("Reveal")}, true, Noting("done"));
    EXPECT_EQ(diary, "done 0.0, ");
    Engine::Game::Frames(3);
    EXPECT_FLOAT_EQ(player->Host()->Position().y, 1);
    EXPECT_FALSE(lamp->ActiveSelf());

    player->Play({.loopAnim = Only("Reveal")}, false);
    Engine::Game::RunFor(1.1f);
    EXPECT_TRUE(lamp->ActiveSelf());
    EXPECT_TRUE(diary.ends_with("stop 1.1, "));
}

TEST_F(AnimationPlayerTest, ACompletionMayStopThePlayerAndStartItAgain) {
    for (const char* first : {"Once", "no clip"}) {
        NewPlayer();
        player->Play({.loopAnim = Only(first)}, false, [this] {
            start = Engine::Time::Now();
            player->Play({.loopAnim = Only("In")}, true);
            player->Play({.loopAnim = Only("Next")}, false, Noting("done"));
        });
        Engine::Game::RunFor(3);
        EXPECT_EQ(diary, "done 1.0, ") << first;
        EXPECT_FALSE(player->CurrentAnim());
    }
}

TEST_F(AnimationPlayerTest, AnAssuredCallbackRunsOnceHoweverItsRequestEnds) {
    const std::function<void()> endings[] = {
        [] { Engine::Game::RunFor(1.1f); },
        [this] { player->Play({.loopAnim = Only("Round"), .loops = Request::Endless}, false); },
        [this] { player->Play({.loopAnim = Only("Next")}, true); },
        [this] { player->FinishAllPendingAnimations(); },
        [this] { player->Host()->SetActive(false); },
        [this] { Engine::Destroy(player->Host()); },
    };
    Engine::SceneObject* waiter = Engine::NewObject("Waiter");
    int calls = 0;
    for (const auto& end : endings) {
        NewPlayer();
        calls = 0;
        player->Play({.loopAnim = Only("Once")}, false, Assured(waiter, [&] { calls++; }));
        Engine::Game::Frames(3);
        EXPECT_EQ(calls, 0);
        end();
        Engine::Game::Frames(3);
        EXPECT_EQ(calls, 1) << &end - endings;
    }

    // Its turn never comes.
    NewPlayer();
    calls = 0;
    player->Play({.loopAnim = Only("Round"), .loops = Request::Endless}, false);
    player->Play({.loopAnim = Only("Next"), .interruptMode = Mode::Wait}, false, Assured(waiter, [&] { calls++; }));
    Engine::Game::RunFor(3);
    EXPECT_TRUE(log.Contains("Waiting for an infinite looped anim"));
    EXPECT_EQ(player->CurrentAnim()->request.MainClip(), Clip("Round"));
    EXPECT_EQ(calls, 1);
}

}  // namespace
