/*
 * Drives gliding bodies, trigger colliders and path-walking agents through whole frames of a
 * chosen length, then checks where things stand and what was heard. Two small components act from
 * inside those frames: one moves its body on a fixed step, the other appends trigger callbacks to
 * a static string. Objects and surfaces live in engine-wide state, so the fixture resets the game
 * around each test and empties that string first.
 */
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/KinematicBody.h"
#include "engine/physics/Navigation.h"
#include "engine/physics/Trigger.h"
#include "engine/register/Register.h"

namespace Engine {

namespace {

// Falls by one unit in each fixed step.
class Falling : public Component {
public:
    int steps = 0;
    void OnFixedUpdate() override {
        // The counter keeps falling below zero, so the body moves exactly as many times as steps
        // says and then rests.
        if (steps-- > 0) Get<KinematicBody>()->MoveTo(Host()->Position() - Vector3(0, 1, 0));
    }

private:
    BOOST_DESCRIBE_CLASS(Falling, (Component), (), (), (steps))
};
REGISTER_CLASS(Falling)

class Detector : public Component, public TriggerHandler {
public:
    static inline std::string heard;
    bool onlyOnce = false;
    void OnTriggerEnter(Collider* other) override {
        heard += "+" + other->Name();
        if (onlyOnce) Get<Collider>()->SetEnabled(false);
    }
    void OnTriggerStay(Collider*) override { heard += "."; }
    // The other collider can be null here; such an exit is written as a bare minus.
    void OnTriggerExit(Collider* other) override { heard += other ? "-" + other->Name() : "-"; }

private:
    BOOST_DESCRIBE_CLASS(Detector, (Component), (), (), (onlyOnce))
};
REGISTER_CLASS(Detector)

class BodyTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Detector::heard.clear();
    }
    void TearDown() override { Game::ResetAll(); }
};

TEST_F(BodyTest, MovesAtOnceAndIsDrawnGliding) {
    SceneObject* tile = NewObject("Tile");
    SceneObject* child = NewObject("Picture", tile);
    KinematicBody* body = tile->AddComponent<KinematicBody>();
    tile->AddComponent<Falling>()->steps = 2;
    Game::Frame(0.03f);  // one step, and half of the next
    EXPECT_EQ(tile->Position().y, -1);
    EXPECT_NEAR(body->DrawnPosition().y, -0.5f, 1e-3f);
    {
        // While this guard lives, positions are answered as drawn, for children too; after the
        // block the child is back at -1.
        const DrawnBodies drawn;
        EXPECT_NEAR(child->Position().y, -0.5f, 1e-3f);
    }
    EXPECT_EQ(child->Position().y, -1);

    tile->SetPosition({5, 5, 0});  // placed, not moved
    EXPECT_EQ(body->DrawnPosition(), Vector3(5, 5, 0));
    // Time is now 0.05, halfway between the step at 0.04, which moved the body to 4, and the next
    // at 0.06, hence 4.5.
    Game::Frame(0.02f);
    EXPECT_NEAR(body->DrawnPosition().y, 4.5f, 1e-3f);
    Game::Frame(0.02f);  // it has come to rest
    EXPECT_EQ(body->DrawnPosition(), Vector3(5, 4, 0));
}

TEST_F(BodyTest, TriggersTellWhatEntersStaysAndLeaves) {
    SceneObject* chest = NewObject("Chest");
    chest->AddComponent<BoxCollider>()->SetIsTrigger(true);
    Detector* detector = chest->AddComponent<Detector>();
    SceneObject* light = NewObject("Light");
    light->AddComponent<BoxCollider>();
    light->SetPosition({5, 0, 0});
    Game::Frame(0.02f);
    EXPECT_EQ(Detector::heard, "");
    light->SetPosition({0.5f, 0, 0});
    // The first frame brings the enter, the second the stay.
    Game::Frames(2, 0.02f);
    light->SetPosition({5, 0, 0});
    Game::Frames(2, 0.02f);
    EXPECT_EQ(Detector::heard, "+Light.-Light");

    // The detector now switches its own collider off while it hears the enter, so an exit follows
    // without a stay and the remaining frames add nothing.
    detector->onlyOnce = true;
    light->SetPosition(Zero);
    Game::Frames(4, 0.02f);
    EXPECT_EQ(Detector::heard, "+Light.-Light+Light-Light");
    DestroyNow(light);
    Game::Frames(2, 0.02f);
}

TEST_F(BodyTest, WalksAroundHolesAndOverLinks) {
    // The size is half an edge: 5 gives a square from -5 to 5 around its place.
    const auto surface = [](Vector3 place, float size) {
        auto* one = NewObject("Ground")->AddComponent<NavigationSurface>();
        one->Host()->SetPosition(place);
        one->points = {{-size, -size}, {size, -size}, {size, size}, {-size, size}};
        return one;
    };
    EXPECT_FALSE(Navigation::NearestPoint(Zero));
    surface({0, 1, 0}, 5);
    NavigationSurface* pond = surface({0, 1, 1}, 2);
    pond->walkable = false;
    // The higher priority lets the pond win over the ground beneath it, for x from -2 to 2 and z
    // from -1 to 3.
    pond->priority = 1;
    surface({20, 1, 0}, 2);

    const auto nearest = Navigation::NearestPoint({-90, 7, 0});
    ASSERT_TRUE(nearest);
    EXPECT_NEAR(nearest->x, -5, 0.15f);
    EXPECT_EQ(nearest->y, 1);

    SceneObject* cook = NewObject("Cook");
    NavigationAgent* agent = cook->AddComponent<NavigationAgent>();
    EXPECT_TRUE(agent->Warp({-4, 1, 0}));
    EXPECT_FALSE(agent->Warp({-40, 1, 1}));
    const auto path = agent->FindPath({4, 1, 0});
    ASSERT_TRUE(path);
    agent->SetPath(*path);
    // By the near side, z = -1, the way is 2 * sqrt(5) + 4, about 8.47; by the far side it would
    // be about 11.2.
    EXPECT_GT(agent->RemainingDistance(), 8.2f);  // straight on would be through the pond
    EXPECT_LT(agent->RemainingDistance(), 12);
    agent->SetStoppingDistance(0.2f);
    float lowest = 0;
    for (int i = 0; i < 240; i++) {
        Game::Frame(1.0f / 60);
        lowest = std::min(lowest, cook->Position().z);
    }
    EXPECT_LT(lowest, -0.8f);
    EXPECT_FALSE(agent->HasPath());
    EXPECT_NEAR(cook->Position().x, 3.8f, 0.1f);
    EXPECT_NEAR(cook->Forward().x, 1, 0.3f);

    EXPECT_FALSE(agent->FindPath({20, 1, 0}));
    SceneObject* bridge = NewObject("Bridge");
    bridge->SetPosition({4.8f, 1, 0});
    auto* link = bridge->AddComponent<NavigationLink>();
    // The end counts from the bridge: 4.8 + 13.5 = 18.3 lies on the far square, which begins at
    // 18.
    link->end = {13.5f, 0, 0};
    EXPECT_TRUE(agent->FindPath({20, 1, 0}));
    agent->SetUsesLinks(false);
    EXPECT_FALSE(agent->FindPath({20, 1, 0}));
    agent->SetUsesLinks(true);
    link->SetActivated(false);
    EXPECT_FALSE(agent->FindPath({20, 1, 0}));
}

}  // namespace
}  // namespace Engine
