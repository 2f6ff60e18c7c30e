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

// The point of the ground that is nearest, at any distance; none when there is no such ground.
std::optional<Vector3> NearestPoint(Vector3 position, unsigned areas = AllAreas);
// Complete, or none.
std::optional<NavigationPath> FindPath(Vector3 from, Vector3 to, unsigned areas = AllAreas, bool links = true);
}  // namespace Navigation

// Somebody who walks over the ground.
class NavigationAgent : public Component {
public:
    // From where it stands.
    std::optional<NavigationPath> FindPath(Vector3 to) const;
    void SetPath(NavigationPath path);
    void ClearPath() { SetPath({}); }
    bool HasPath() const { return !path.empty(); }
    // Places it on the ground at once; false, and nothing happens, when there is none close by.
    bool Warp(Vector3 position);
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

    void OnUpdate() override;

private:
    float speed = 3.5f;
    float stoppingDistance = 0;
    float radius = 0.5f;
    float height = 2;
    int priority = 50;  // kept for those who ask; agents pass through each other
    int areas = -1;
    bool turns = true;
    bool usesLinks = true;
    bool stopped = false;
    NavigationPath path;  // what is still ahead

    BOOST_DESCRIBE_CLASS(NavigationAgent, (Component), (), (),
                         (speed, stoppingDistance, radius, height, priority, areas, turns, usesLinks))
};

}  // namespace Engine
