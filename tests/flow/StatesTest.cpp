/*
 * Checks the state machine through a diary that its states share: "+A" for entering A, "-A" for
 * leaving it, "(A>B)" for the announced change. One string for all of them makes each comparison a
 * check of the order too. Hooks on entering, leaving and announcing ask for another change while
 * one is still running.
 */
#include "flow/FlowTest.h"
#include "flow/fsm/FSM.h"

namespace {

struct Step : FSM::State {
    std::string name;
    std::string* story;
    std::function<void()> onEnter, onExit;

    Step(std::string name, std::string* story) : name(std::move(name)), story(story) {}
    void Enter() override {
        *story += "+" + name;
        // The hook is emptied before it is called, so it works once, even if its own change leads
        // back here.
        if (onEnter) std::exchange(onEnter, nullptr)();
    }
    void Exit() override {
        *story += "-" + name;
        if (onExit) std::exchange(onExit, nullptr)();
    }
};

struct Wait : FSM::State2Params<int, std::string> {
    std::string got;
    void Enter(int number, std::string text) override { got = std::to_string(number) + text; }
};

class StatesTest : public FlowTest {
protected:
    void SetUp() override {
        FlowTest::SetUp();
        LoadScene();
        fsm = Engine::NewObject("Flow")->AddComponent<FSM>();
        fsm->OnStateChanged.Add(fsm, [this](FSM*, FSM::StateI* from, FSM::StateI* to) {
            const auto* left = dynamic_cast<Step*>(from);
            // The first change has no former state and reads "(>A)". The new state must be a Step,
            // as its name is read unchecked.
            story += "(" + (left ? left->name : "") + ">" + dynamic_cast<Step*>(to)->name + ")";
            if (onChange) std::exchange(onChange, nullptr)();
        });
    }

    FSM* fsm = nullptr;
    std::string story;
    std::function<void()> onChange;
    Step a{"A", &story}, b{"B", &story}, c{"C", &story};
};

TEST_F(StatesTest, TheLatestChangeWins) {
    fsm->ChangeState(&a);
    EXPECT_EQ(std::exchange(story, ""), "(>A)+A");

    a.onExit = [&] { fsm->ChangeState(&c); };
    fsm->ChangeState(&b);
    EXPECT_EQ(std::exchange(story, ""), "-A-A(A>C)+C") << "B was given up before anybody heard of it";

    onChange = [&] { fsm->ChangeState(&a); };
    fsm->ChangeState(&b);
    EXPECT_EQ(std::exchange(story, ""), "-C(C>B)-B(B>A)+A") << "B was left without having been entered";

    b.onEnter = [&] { fsm->ChangeState(&c); };
    fsm->ChangeState(&b);
    EXPECT_EQ(std::exchange(story, ""), "-A(A>B)+B-B(B>C)+C");

    fsm->ChangeState(nullptr);
    EXPECT_EQ(std::exchange(story, ""), "-C");
    EXPECT_FALSE(fsm->currentState);

    Wait wait;
    // The listener above can't take a Wait, so it has to go first.
    fsm->OnStateChanged.RemoveAll(fsm);
    fsm->ChangeState(&wait, 3, "x");
    EXPECT_EQ(wait.got, "3x");
    // The machine outlives the local wait and must not keep a pointer to it.
    fsm->currentState = nullptr;
}

TEST_F(StatesTest, OnlyAnEndDuringPlayIsAnExit) {
    fsm->ChangeState(&a);
    story.clear();
    Engine::DestroyNow(fsm);
    EXPECT_EQ(std::exchange(story, ""), "-A");

    auto* other = Engine::NewObject("Other")->AddComponent<FSM>();
    other->ChangeState(&b);
    // Unlike DestroyNow(), the end of the scene must not add "-B".
    Engine::LoadScene("Empty");
    Engine::Game::Frames(2);
    EXPECT_EQ(story, "+B");
}

}  // namespace
