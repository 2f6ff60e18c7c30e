/*
 * Lets people walk over small grounds with walls and checks that they arrive, keep off the walls
 * and don't walk into each other. Each test lays its ground, warps people onto it, gives them a
 * path and then runs frames in a helper that watches the distances until everyone is there. Places
 * are random but come from a fixed seed, so a failing round can be repeated. Areas are flat: their
 * x and y stand for x and z in the world.
 */
#include "engine/physics/Navigation.h"

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"

namespace Engine {
namespace {

// Used both as the stopping distance of the agents and as the measure of having arrived, so the
// two can't drift apart.
constexpr float Stop = 0.2f;

class NavigationTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Random::Seed(5);
    }
    void TearDown() override { Game::ResetAll(); }

    // The corners go once round the area.
    static NavigationSurface* Ground(Area area) {
        auto* surface = NewObject("Ground")->AddComponent<NavigationSurface>();
        surface->points = {area.min, {area.Max().x, area.min.y}, area.Max(), {area.min.x, area.Max().y}};
        return surface;
    }
    // A wall is a second surface that isn't walkable and has a higher priority than the ground, so
    // it cuts a hole into it. It is remembered so that distances can be measured without asking
    // the navigation itself.
    void Wall(Area area) {
        NavigationSurface* hole = Ground(area);
        hole->walkable = false;
        hole->priority = 1;
        walls.push_back(area);
    }
    // Clamping a point to an area gives the nearest point in it. From (0, 0, 2) to the wall from
    // (-6, -1) to (2, -0.5) that is (0, -0.5), at a distance of 2.5. Inside a wall the result is
    // 0, and without walls it is infinite.
    float ToWall(Vector3 place) const {
        const Vector2 point(place.x, place.z);
        float least = INFINITY;
        for (const Area& wall : walls)
            least = std::min(least, glm::distance(point, glm::clamp(point, wall.min, wall.Max())));
        return least;
    }

    static NavigationAgent* Person(Vector3 place) {
        auto* agent = NewObject("Person")->AddComponent<NavigationAgent>();
        agent->SetStoppingDistance(Stop);
        agent->Warp(place);
        return agent;
    }
    // If there is no path, value() throws and the test fails here.
    static void SendTo(NavigationAgent* agent, Vector3 goal) { agent->SetPath(agent->FindPath(goal).value()); }
    // People who were given no path count as being there too, so bystanders can be passed to Walk.
    static bool IsThere(const NavigationAgent* agent) { return agent->RemainingDistance() <= Stop; }
    static Vector3 PlaceOf(const NavigationAgent* agent) { return agent->Host()->Position(); }

    // Until all are there. Gives how near any two of them came.
    static float Walk(
        const std::vector<NavigationAgent*>& people, float frame = 1.0f / 60,
        const std::function<void()>& look = [] {}) {
        float nearest = INFINITY;
        // Gives up after 40 seconds of game time, so somebody who is stuck leads to a failed check
        // and not to an endless loop. If all are there from the start, no frame runs and the
        // result is infinite.
        for (float time = 0; time < 40 && !std::ranges::all_of(people, IsThere); time += frame) {
            Game::Frame(frame);
            nearest = std::min(nearest, Closest(people));
            look();
        }
        EXPECT_TRUE(std::ranges::all_of(people, IsThere));
        return nearest;
    }
    static float Closest(const std::vector<NavigationAgent*>& people) {
        float nearest = INFINITY;
        for (std::size_t i = 0; i < people.size(); i++) {
            // Stops short of i, so each pair is measured once and nobody is compared with
            // themselves. A single person gives infinity.
            for (std::size_t k = 0; k < i; k++)
                nearest = std::min(nearest, Distance(PlaceOf(people[i]), PlaceOf(people[k])));
        }
        return nearest;
    }

    void Garden() {
        Ground({{-10, -10}, {20, 20}});
        for (const Area wall : {Area{{-6, -1}, {8, 0.5f}}, {{4, -6}, {2, 9}}, {{-5, 3}, {3, 3}}, {{-3, -7}, {1, 1}}})
            Wall(wall);
    }
    static Vector3 Anywhere() {
        // The random place may lie in a wall, so the nearest point that can be walked on is taken
        // instead.
        return Navigation::NearestPoint({Random::Float(-10, 10), 0, Random::Float(-10, 10)}).value();
    }

    std::vector<Area> walls;
};

TEST_F(NavigationTest, EveryWalkArrivesAndKeepsClearOfWalls) {
    Garden();
    NavigationAgent* agent = Person({0, 0, 2});
    for (int i = 0; i < 1000 && !HasFailure(); i++) {
        SCOPED_TRACE(i);
        const Vector3 start = PlaceOf(agent), goal = Anywhere();
        SendTo(agent, goal);
        float room = INFINITY;
        // The frame length changes from walk to walk, since long steps could cut corners that
        // short ones don't.
        Walk({agent}, 1.0f / std::array{30, 60, 144}[i % 3], [&] {
            const Vector3 place = PlaceOf(agent);
            // Start and goal may lie right beside a wall, so the first and last 0.7 don't count.
            // On a short walk nothing is measured and the room stays infinite, which passes.
            if (Distance(place, start) > 0.7f && Distance(place, goal) > 0.7f) room = std::min(room, ToWall(place));
        });
        EXPECT_LT(Distance(PlaceOf(agent), goal), Stop + 0.01f);
        EXPECT_GT(room, agent->Radius() * 0.6f);
    }
}

TEST_F(NavigationTest, PeopleStepRoundEachOtherAndStopBesideATakenGoal) {
    Garden();
    NavigationAgent *walker = Person({-8, 0, 8}), *first = Person({0, 0, 8}), *second = Person({0.3f, 0, 8.7f});
    const float apart = 2 * walker->Radius() - 0.01f;
    // A disabled agent doesn't move by itself, but the others still have to go round it, and it
    // mustn't be pushed away.
    first->SetEnabled(false);
    SendTo(walker, {8, 0, 8});
    EXPECT_GT(Walk({walker, first, second}), apart) << "past two who stand";
    EXPECT_EQ(PlaceOf(first), Vector3(0, 0, 8));

    SendTo(walker, PlaceOf(first));
    EXPECT_GT(Walk({walker, first, second}), apart);
    // The goal is occupied and can't be reached. The walker has to count as arrived close beside
    // it instead of pressing on.
    EXPECT_LT(Distance(PlaceOf(walker), PlaceOf(first)), 1.3f);

    // The two swap places on one line, with different priorities for the second. They may come a
    // little closer to each other here, but both must get through.
    for (const int priority : {50, 0}) {
        walker->Warp({-6, 0, -9});
        second->Warp({2, 0, -9});
        second->SetPriority(priority);
        SendTo(walker, {2, 0, -9});
        SendTo(second, {-6, 0, -9});
        EXPECT_GT(Walk({walker, second}), apart - 0.05f) << "head on";
        EXPECT_LT(Distance(PlaceOf(walker), {2, 0, -9}), Stop + 0.01f);
    }
}

TEST_F(NavigationTest, NobodyInACrowdIsStuckOrEndsInsideAnother) {
    Garden();
    std::vector<NavigationAgent*> people;
    for (int i = 0; i < 5; i++) people.push_back(Person({i * 2 - 8, 0, 8}));
    for (int round = 0; round < 150 && !HasFailure(); round++) {
        SCOPED_TRACE(round);
        const Vector3 meeting = Anywhere();
        // In odd rounds all five want the same spot, and in even ones each gets a goal of its own,
        // so their ways cross.
        for (NavigationAgent* one : people) SendTo(one, round % 2 ? meeting : Anywhere());
        Walk(people, 1.0f / std::array{30, 60, 144}[round % 3]);
        // Distances on the way aren't checked in a crowd. What counts is that nobody stands inside
        // another at the end.
        EXPECT_GE(Closest(people), 2 * people[0]->Radius() - 0.001f);
    }
}

TEST_F(NavigationTest, ADoorThatIsNarrowOrBlockedStopsNobody) {
    Ground({{-5, -5}, {10, 10}});
    // The walls end at -0.25 and begin again at 0.25, which leaves a door half a unit wide. They
    // reach beyond the ground on both sides, so there is no way round.
    Wall({{-6, -0.5f}, {5.75f, 1}});
    Wall({{0.25f, -0.5f}, {5.75f, 1}});
    // The porter stands in the middle of the door and has no goal. The walker must still get to
    // the other side.
    NavigationAgent *walker = Person({-3, 0, -3}), *porter = Person(Zero);
    SendTo(walker, {3, 0, 3});
    Walk({walker, porter});
    EXPECT_LT(Distance(PlaceOf(walker), {3, 0, 3}), Stop + 0.01f);
}

}  // namespace
}  // namespace Engine
