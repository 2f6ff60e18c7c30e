#include <gtest/gtest.h>

#include "effects/BezierCurveTool.h"
#include "effects/EffectLeaves.h"
#include "effects/EffectsManager.h"
#include "effects/FlyingObject.h"
#include "effects/PhysicsComponent.h"
#include "engine/Game.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "services/ServicesTest.h"

namespace {

using Engine::Vector3;

// Writes down when a step begins, and ends at once.
class NoteNode : public EffectNode {
public:
    std::string note;
    static inline std::string heard;

    void Execute(Engine::SceneObject*, Engine::Action onStart, Engine::Action onFinish) override {
        onStart();
        heard += note;
        onFinish();
    }

    BOOST_DESCRIBE_CLASS(NoteNode, (EffectNode), (note), (), ())
};
REGISTER_CLASS(NoteNode)

class Effects : public ServicesTest {
protected:
    void SetUp() override {
        ServicesTest::SetUp();
        NoteNode::heard.clear();
    }

    template <class T>
    T* Add(Engine::SceneObject* parent) {
        return Engine::NewObject("Step", parent)->AddComponent<T>();
    }
    template <class T>
    T* AddTo(EffectListNode* list) {
        T* node = Add<T>(list->Host());
        list->childrenEffects.push_back(node);
        return node;
    }
    void AddNote(EffectListNode* list, const char* note) { AddTo<NoteNode>(list)->note = note; }
    void AddWait(EffectListNode* list, float seconds) {
        AddTo<WaitForSeconds_EffectNode>(list)->config.seconds = seconds;
    }

    static Engine::Action Say(const char* what) {
        return [what] { NoteNode::heard += what; };
    }
    static std::string Heard() { return std::exchange(NoteNode::heard, {}); }

    // A flight to a place in half a second, as a template.
    AnimationEffect* MakeFlight(Vector3 goal) {
        auto* effect = Engine::NewObject("Flight")->AddComponent<AnimationEffect>();
        effect->Host()->SetActive(false);
        auto* main = Add<SequenceNode>(effect->Host());
        auto* flight = AddTo<FlyWithShadow_EffectNode>(main);
        auto* path = Add<FlyPath_EffectNode>(flight->Host());
        path->config.duration = 0.5f;
        path->config.ease = Engine::Curve::Linear(0, 0, 1, 1);
        path->config.finalPositions = {goal};
        flight->flyPathEffectNode = path;
        flight->shadowPrefab = Engine::NewObject("Shadow");
        effect->mainEffectNode = main;
        return effect;
    }
    void Start(AnimationEffect* source, Engine::SceneObject* item, const char* end = "end ") {
        AnimationEffect* effect = Engine::Instantiate(source);
        effect->Host()->SetActive(true);
        EffectsManager::Instance()->ExecuteAnimationEffect(item, effect, {}, {}, {}, {}, {}, Say(end));
    }
    static int CountOf(const char* name) {
        int count = 0;
        for (const Engine::SceneObject* root : Engine::AllRoots()) count += root->Name() == name;
        return count;
    }
};

TEST_F(Effects, StepsRunInTurnOrTogether) {
    auto* item = Engine::NewObject("Item");
    auto* tree = Add<ParallelNode>(nullptr);
    auto* turns = AddTo<SequenceNode>(tree);
    AddNote(turns, "a");
    AddWait(turns, 0.2f);
    AddNote(turns, "b");
    AddNote(turns, "c");
    AddTo<NoteNode>(turns)->Host()->SetActive(false);
    turns->childrenEffects.push_back(nullptr);
    AddWait(tree, 0.5f);

    tree->Execute(item, Say("start "), Say("never"));
    Engine::Game::Frames(2);
    EXPECT_EQ(Heard(), "start ") << "it needs somebody who runs it";

    tree->Init(EffectsManager::Instance());
    tree->Execute(item, Say("start "), Say(" end"));
    EXPECT_EQ(Heard(), "start a");
    Engine::Game::RunFor(0.1f);
    EXPECT_EQ(Heard(), "");
    Engine::Game::RunFor(0.15f);
    EXPECT_EQ(Heard(), "bc");
    Engine::Game::RunFor(0.2f);
    EXPECT_EQ(Heard(), "");
    Engine::Game::RunFor(1);
    EXPECT_EQ(Heard(), " end");

    auto* empty = Add<SequenceNode>(nullptr);
    empty->Init(EffectsManager::Instance());
    empty->Execute(item, Say("start "), Say("end"));
    EXPECT_EQ(Heard(), "start end") << "at once";
}

TEST_F(Effects, FlightsFollowTheirCurve) {
    const auto points =
        BezierCurveTool::GetBezierCurvePoints(5, {0, 0, 0}, 0.5f, 90, 0.5f, 90, {4, 0, 0}, false, false);
    ASSERT_EQ(points.size(), 7u);
    EXPECT_NEAR(points[3].x, 2, 1e-4f);
    EXPECT_NEAR(points[3].y, 0, 1e-4f) << "it leaves upwards and comes from below";
    EXPECT_GT(points[1].y, 0.3f);
    EXPECT_LT(points[5].y, -0.3f);
    EXPECT_EQ(points[6], Vector3(4, 0, 0));
    const Vector3 absolute = BezierCurveTool::CalculateControlPoint({0, 0, 0}, {0, 3, 0}, 0, 1, false, true);
    EXPECT_NEAR(absolute.x, 3, 1e-4f);

    auto* item = Engine::NewObject("Item");
    auto* flight = Add<FlyPath_EffectNode>(nullptr);
    flight->config.duration = 1;
    flight->config.ease = Engine::Curve::Linear(0, 0, 1, 1);
    flight->config.finalPositions = {{2, 0, 0}, {2, 2, 0}};
    flight->Execute(item, {}, Say("there"));
    Engine::Game::RunFor(0.5f);
    EXPECT_NEAR(item->Position().x, 2, 0.2f);
    Engine::Game::RunFor(0.6f);
    EXPECT_EQ(item->Position(), Vector3(2, 2, 0));
    EXPECT_EQ(Heard(), "there");
}

TEST_F(Effects, FartherFlightsTakeLonger) {
    auto* item = Engine::NewObject("Item");
    auto* main = Add<SequenceNode>(nullptr);
    auto* wait = AddTo<WaitForSeconds_EffectNode>(main);
    wait->config.seconds = 2;
    auto* speed = Add<SetSpeedBased_EffectNode>(nullptr);
    speed->config.objectiveNode = {main};
    speed->config.baseDistance = 5;
    speed->config.smoothing = 0.5f;
    speed->config.finalPosition = {6, 8, 100};
    speed->Execute(item, {}, {});
    EXPECT_FLOAT_EQ(wait->config.seconds, 3);
    speed->config.baseDistance = 0;
    speed->Execute(item, {}, {});
    EXPECT_FLOAT_EQ(wait->config.seconds, 3) << "nothing to compare with";
}

TEST_F(Effects, TwentyFlightsLeaveNothingBehind) {
    AnimationEffect* flight = MakeFlight({3, 4, 0});
    auto* shelf = Engine::NewObject("Shelf");
    shelf->SetLocalScale(2);
    for (int i = 0; i < 20; i++) {
        auto* item = Engine::NewObject("Item", shelf);
        item->SetLocalPosition({float(i), 0, 0});
        Start(flight, item, "!");
        EXPECT_FLOAT_EQ(item->Scale().x, 2) << "its size stays";
    }
    EXPECT_EQ(EffectsManager::Instance()->parentPivotEffects().size(), 20u);
    EXPECT_EQ(CountOf("FlyWithShadow_Pivot"), 20);
    Engine::Game::RunFor(0.4f);
    EXPECT_EQ(Heard(), "");
    Engine::Game::RunFor(0.2f);
    EXPECT_EQ(Heard(), "!!!!!!!!!!!!!!!!!!!!");
    EXPECT_TRUE(EffectsManager::Instance()->parentPivotEffects().empty());
    EXPECT_EQ(CountOf("FlyWithShadow_Pivot") + CountOf("ParentEffectPivot") + shelf->ChildCount(), 0);
    EXPECT_EQ(EffectsManager::Instance()->Host()->ChildCount(), 0);
    EXPECT_EQ(flight->mainEffectNode->GetInChildren<FlyPath_EffectNode>(true)->config.duration, 0.5f);
}

TEST_F(Effects, TheThreeActsFollowEachOther) {
    Engine::Ref item = Engine::NewObject("Item");
    Engine::Ref effect = Engine::NewObject("Effect")->AddComponent<AnimationEffect>();
    effect->mainEffectNode = Add<NoteNode>(effect->Host());
    static_cast<NoteNode*>(effect->mainEffectNode.Readable())->note = "main ";
    EffectsManager::Instance()->ExecuteAnimationEffect(item, effect, Say("1"), Say("2"), Say("3"), Say("4"), Say("5"),
                                                       Say("6"));
    EXPECT_EQ(Heard(), "123main 456");
    Engine::Game::Frames(1);
    EXPECT_FALSE(item);
    EXPECT_FALSE(effect);
}

TEST_F(Effects, AStepPlaysOnACopyOfTheItem) {
    auto* item = Engine::NewObject("Item");
    auto* wait = Add<MovePosition_EffectNode>(nullptr);
    wait->config.duration = 0.2f;
    wait->config.position = {5, 0, 0};
    EffectsManager::Instance()->ExecuteEffectNode(item, wait, Say("start "), Say("end"));
    Engine::Game::RunFor(0.1f);
    const auto pivots = EffectsManager::Instance()->parentPivotEffects();
    ASSERT_EQ(pivots.size(), 1u);
    EXPECT_GT(pivots[0]->Child(0)->Position().x, 1);
    Engine::Game::RunFor(0.3f);
    EXPECT_EQ(Heard(), "start end");
    EXPECT_EQ(item->Position(), Engine::Zero);
    EXPECT_EQ(CountOf("Item"), 1);
    EXPECT_EQ(CountOf("ParentEffectPivot"), 0);
}

// Whoever waits for the end lives in another level by then.
TEST_F(Effects, WhatIsLeftInMidFlightIsNeverHeardOfAgain) {
    WriteContent("Scenes/Next.json", R"({"objects": []})");
    const auto fly = [&] {
        AnimationEffect* flight = MakeFlight({3, 4, 0});
        AddWait(static_cast<SequenceNode*>(flight->mainEffectNode.Readable()), 0.3f);
        Start(flight, Engine::NewObject("Item"));
        Start(flight, Engine::NewObject("Item"));
    };
    for (const float moment : {0.2f, 0.6f}) {  // in flight; while it waits
        fly();
        Engine::Game::RunFor(moment);
        EffectsManager::Instance()->ResetEffects();
        Engine::Game::Frames(1);
        EXPECT_EQ(CountOf("FlyWithShadow_Pivot"), 0) << "it leaves no shadow";
        Engine::Game::RunFor(2);
        fly();
        Engine::Game::RunFor(moment);
        Engine::LoadScene("Next");
        Engine::Game::RunFor(2);
        EXPECT_EQ(Heard(), "") << moment;
        EXPECT_TRUE(EffectsManager::Instance()->parentPivotEffects().empty());
        EXPECT_EQ(EffectsManager::Instance()->Host()->ChildCount(), 0);
    }
}

TEST_F(Effects, ACoinFliesToItsCounter) {
    auto* counter = Engine::NewObject("Counter");
    counter->SetPosition({0, 5, 0});
    Engine::Ref coin = Engine::NewObject("Coin")->AddComponent<FlyingObject>();
    coin->flyDuration = 0.5f;
    coin->destroyExtraTime = 0.1f;
    coin->curveOffset = 1;
    coin->DoFlyAnimation(counter, Say("there"), true);
    auto* second = Engine::NewObject("Coin")->AddComponent<FlyingObject>();
    second->flyDuration = 0.7f;  // it finds the counter swollen
    second->DoFlyAnimation(counter, {}, true);
    counter->SetPosition({9, 9, 0});
    Engine::Game::RunFor(0.53f);
    EXPECT_EQ(Heard(), "there");
    EXPECT_EQ(coin->Host()->Position(), Vector3(0, 5, 0));
    Engine::Game::RunFor(0.15f);
    EXPECT_GT(counter->LocalScale().x, 1.2f);
    EXPECT_FALSE(coin);
    Engine::Game::RunFor(0.5f);
    EXPECT_FLOAT_EQ(counter->LocalScale().x, 1);
}

TEST_F(Effects, ThingsFallAwayAndComeBack) {
    auto* sign = Engine::NewObject("Sign")->AddComponent<PhysicsComponent>();
    sign->Host()->SetPosition({1, 2, 3});
    sign->gravity = -10;
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(sign->Host()->Position(), Vector3(1, 2, 3)) << "it hangs";
    sign->ActivatePhysics();
    Engine::Game::RunFor(1);
    EXPECT_LT(sign->Host()->Position().y, -2);
    EXPECT_NE(sign->Host()->LocalRotation(), Engine::Quaternion(1, 0, 0, 0));
    sign->Reset();
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(sign->Host()->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(sign->Host()->LocalRotation(), Engine::Quaternion(1, 0, 0, 0));
}

TEST_F(Effects, SmallStepsDoTheirWorkAndEnd) {
    Engine::SceneObject* item = Engine::NewObject("Item");
    const auto* picture = item->AddComponent<Engine::SpriteRenderer>();
    auto* steps = Add<SequenceNode>(nullptr);
    AddTo<Animation_EffectNode>(steps);
    AddTo<ChangeSortingLayer_EffectNode>(steps)->config.sortingLayer = "GameBackground";
    AddTo<DebugLog_EffectNode>(steps)->config.logMessage = "on its way";
    AddTo<MovePositionBetweenLayers_EffectNode>(steps)->config = {"Default", "UI"};
    AddTo<PlaySound_EffectNode>(steps);
    AddTo<PunchScale_EffectNode>(steps)->config = {0.2f, {1, 1, 0}, 2, 0.5f};
    AddTo<ExecuteAction_EffectNode>(steps)->config.action = Say("action ");
    steps->Init(EffectsManager::Instance());
    steps->Execute(item, {}, Say("end"));
    Engine::Game::RunFor(1);
    EXPECT_EQ(Heard(), "action end");
    EXPECT_EQ(picture->SortingLayer(), "GameBackground");
    EXPECT_EQ(item->LocalScale(), Vector3(1, 1, 1));
}

}  // namespace
