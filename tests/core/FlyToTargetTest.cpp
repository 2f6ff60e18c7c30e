/*
 * Starts one flight per test on a freshly reset engine, runs its clock slightly past the flight's
 * duration and checks the path and the end point.
 */
#include <gtest/gtest.h>

#include "core/FlyToTarget.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"

namespace {

using Gemvale::Core::Utils::FlyToTarget;
using Gemvale::Core::Utils::GemvaleTools;

TEST(FlyToTargetTest, FliesInFrontOfAllEndsOnTheTargetAndCallsBackOnce) {
    Engine::Game::ResetAll();
    auto* object = Engine::NewObject("Bottle");
    object->SetPosition({1, 2, 3});
    auto* flight = object->AddComponent<FlyToTarget>();
    flight->SetupFly({0.5f, 0.5f, {0, 0}, Engine::Curve::Linear(0, 0, 1, 1)});
    int prepared = 0;
    int done = 0;
    flight->FlyTo({5, 6, 7}, {[&] { prepared++; }}, [&] { done++; });
    EXPECT_EQ(prepared, 1);
    // Right after the start the object is drawn 100 nearer: 3 - 100 = -97.
    EXPECT_FLOAT_EQ(object->Position().z, -97);

    Engine::Game::RunFor(0.6f);
    EXPECT_EQ(done, 1);
    // The end lies 0.1 in front of the target's z of 7, not on it.
    EXPECT_LT(Engine::Distance(object->Position(), {5, 6, 6.9f}), 1e-4f);
}

TEST(FlyToTargetTest, ABentPathPassesItsControlPoint) {
    Engine::Game::ResetAll();
    auto* object = Engine::NewObject("Traveller");
    float lowest = 0;
    // OnUpdate keeps the lowest y of the whole way, because the bend no longer shows once the
    // object has arrived.
    GemvaleTools::MoveTweenActionWithPath(object, {2, 0, 0}, 1, 0.5f, 0.5f, nullptr)
        .SetEase(Engine::Ease::Linear)
        .OnUpdate([&](float) { lowest = std::min(lowest, object->Position().y); });
    Engine::Game::RunFor(1.1f);
    EXPECT_NEAR(lowest, -0.5f, 0.02f);
    EXPECT_LT(Engine::Distance(object->Position(), {2, 0, 0}), 1e-4f);
}

}  // namespace
