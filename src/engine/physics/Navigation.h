#pragma once

#include <optional>
#include <vector>

#include "engine/objects/Component.h"

namespace Engine {

// Ground that can be walked on: a polygon around its object, lying flat in x and z. Where surfaces overlap, the one
// with the higher priority counts; one that can't be walked on cuts a hole.
class NavigationSurface : public Component {
public:
    std::vector<Vector2> points;  // x and z
    int area = 0;                 // 0 to 14, for area masks
    int priority = 0;
    bool walkable = true;

    void OnEnable() override;
    void OnDisable() override;

    BOOST_DESCRIBE_CLASS(NavigationSurface, (Component), (points, area, priority, walkable), (), ())
};

// A way between two places of the ground that don't touch, such as steps. Starts at its object.
class NavigationLink : public Component {
public:
    Vector3 end{0, 0, 0};  // from its object
    bool bothWays = true;

    bool Activated() const { return activated; }
    void SetActivated(bool value);

    void OnEnable() override;
    void OnDisable() override;

private:
    bool activated = true;

    BOOST_DESCRIBE_CLASS(NavigationLink, (Component), (end, bothWays), (), (activated))
};

// The corners of a walk, its start first.
using NavigationPath = std::vector<Vector3>;

namespace Navigation {
inline constexpr unsigned AllAreas = ~0u;

// The point of the ground that is nearest, at any distance, of those that are so far from every edge; none when there
// is no such ground.
std::optional<Vector3> NearestPoint(Vector3 position, unsigned areas = AllAreas, float clearance = 0);
// Complete, or none. It keeps clear of edges, but at its two ends and where there is no other way.
std::optional<NavigationPath> FindPath(Vector3 from, Vector3 to, unsigned areas = AllAreas, bool links = true,
                                       float clearance = 0);
}  // namespace Navigation

// Somebody who walks over the ground: clear of walls, round the others, and to a place beside the goal if somebody
// stands on it. Every walk ends. Whoever is disabled stands still, and is in the way all the same.
class NavigationAgent : public Component {
public:
    // From where it stands.
    std::optional<NavigationPath> FindPath(Vector3 to) const;
    void SetPath(NavigationPath path);
    void ClearPath() { SetPath({}); }
    bool HasPath() const { return !path.empty(); }
    // Places it on the ground at once; false, and nothing happens, when there is none close by.
    bool Warp(Vector3 position);
    // Never within the stopping distance while it is inside somebody else; 0 once it has arrived.
    float RemainingDistance() const;

    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }
    bool IsStopped() const { return stopped; }
    void SetStopped(bool value) { stopped = value; }
    float StoppingDistance() const { return stoppingDistance; }
    void SetStoppingDistance(float value) { stoppingDistance = value; }
    int Priority() const { return priority; }
    void SetPriority(int value) { priority = value; }
    float Radius() const { return radius; }
    float Height() const { return height; }
    unsigned Areas() const { return unsigned(areas); }
    // Whether it turns to where it walks by itself.
    bool Turns() const { return turns; }
    void SetTurns(bool value) { turns = value; }
    // Whether its paths may use links.
    bool UsesLinks() const { return usesLinks; }
    void SetUsesLinks(bool value) { usesLinks = value; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Progress {
        float nearest = INFINITY;        // the shortest that the path has been
        float wasted = 0;                // what it could have walked since then
        float squeezesUntil = INFINITY;  // it heeds nobody while the path is longer
        float side = 0;                  // on which it is passing somebody
    };

    float PathLength() const;
    bool IsWalking() const;
    bool IsTaken(Vector3 point, float margin = 0) const;
    bool HasRoomAt(Vector3 point) const;
    void AimBesideGoal();
    const NavigationAgent* InTheWay(Vector3 direction, float reach) const;
    std::optional<Vector3> WayRound(Vector3 direction, float reach, float side) const;
    bool GiveWay(float step);
    void Follow(float step);

    float speed = 3.5f;
    float stoppingDistance = 0;
    float radius = 0.35f;
    float height = 2;
    int priority = 50;  // of two who meet, the one with the higher number gives way
    int areas = -1;
    bool turns = true;
    bool usesLinks = true;
    bool stopped = false;
    NavigationPath path;  // what is still ahead
    Progress progress;

    BOOST_DESCRIBE_CLASS(NavigationAgent, (Component), (), (),
                         (speed, stoppingDistance, radius, height, priority, areas, turns, usesLinks))
};

}  // namespace Engine
