#include "engine/Time.h"
#include "engine/physics/Navigation.h"
#include "engine/register/Register.h"

// Scenes wait for their walks, so every walk must end. That is why people are not simulated as a crowd, which can jam:
// a walker keeps to the path, steps round whoever is on it, and where that leads nowhere, squeezes past.
namespace Engine {

REGISTER_CLASS(NavigationAgent)

namespace {

constexpr float Tiny = 1e-3f;
constexpr float Elbow = 0.05f;       // room between two who pass each other
constexpr float LookAhead = 2;       // so far ahead somebody is in the way
constexpr float Headway = 0.2f;      // nearer to the goal by so much is progress
constexpr float Patience = 4;        // the way that it could have walked while it made none
constexpr float SqueezeLength = 2;   // the way for which it then heeds nobody
constexpr float WallLeeway = 0.05f;  // of a step aside

std::vector<Ref<NavigationAgent>>& Everybody() {
    static auto& everybody = *new std::vector<Ref<NavigationAgent>>;
    return everybody;
}

Vector3 Flat(Vector3 way) {
    return {way.x, 0, way.z};
}

// The first for whom this holds, of the others who are there. Those whose agent is off count too.
template <class F>
const NavigationAgent* FindOther(const NavigationAgent& self, F&& holds) {
    for (const NavigationAgent* other : Everybody()) {
        if (other && other != &self && other->Host()->ActiveInHierarchy() && holds(*other)) return other;
    }
    return nullptr;
}

}  // namespace

void NavigationAgent::OnCreate() {
    std::erase(Everybody(), nullptr);
    Everybody().push_back(this);
}

std::optional<NavigationPath> NavigationAgent::FindPath(Vector3 to) const {
    return Navigation::FindPath(Host()->Position(), to, Areas(), usesLinks, radius);
}

void NavigationAgent::SetPath(NavigationPath value) {
    path = std::move(value);
    progress = {};
}

bool NavigationAgent::Warp(Vector3 position) {
    const std::optional<Vector3> point = Navigation::NearestPoint(position, Areas());
    if (!point || Distance(*point, position) > std::max(height, 1.0f)) return false;
    ClearPath();
    Host()->SetPosition(*point);
    return true;
}

float NavigationAgent::PathLength() const {
    float distance = 0;
    Vector3 from = Host()->Position();
    for (const Vector3 corner : path) distance += Distance(std::exchange(from, corner), corner);
    return distance;
}

float NavigationAgent::RemainingDistance() const {
    if (path.empty()) return 0;
    return IsTaken(Host()->Position()) ? PathLength() + stoppingDistance + Tiny : PathLength();
}

bool NavigationAgent::IsWalking() const {
    return Enabled() && !stopped && !path.empty();
}

// By somebody who stands there.
bool NavigationAgent::IsTaken(Vector3 point, float margin) const {
    return FindOther(*this, [&](const NavigationAgent& other) {
        return !other.IsWalking() && Distance(other.Host()->Position(), point) < radius + other.radius + margin;
    });
}

// In widening rings around the goal, and on each from its own side round to the far one.
void NavigationAgent::AimBesideGoal() {
    const Vector3 goal = path.back();
    const Vector3 back = Flat(Host()->Position() - goal);
    const Vector3 toward = Length(back) > Tiny ? Normalised(back) : Vector3(1, 0, 0);
    const float longest = PathLength() + 2 * LookAhead;
    for (float reach = 0.25f; reach <= LookAhead; reach += 0.25f) {
        for (const float angle : {0, 30, -30, 60, -60, 90, -90, 135, -135, 180}) {
            const Vector3 spot = goal + AngleAxis(angle, {0, 1, 0}) * toward * reach;
            if (IsTaken(spot, Elbow) || !HasRoomAt(spot)) continue;
            std::optional<NavigationPath> way = FindPath(spot);
            if (!way) continue;
            std::swap(path, *way);
            if (PathLength() <= longest) return SetPath(std::move(path));
            std::swap(path, *way);  // behind a wall
        }
    }
}

bool NavigationAgent::HasRoomAt(Vector3 point) const {
    const std::optional<Vector3> nearest = Navigation::NearestPoint(point, Areas(), radius);
    return nearest && Distance(*nearest, point) <= WallLeeway;
}

// Whom it would touch on a straight line. Of two who walk, the more important one swerves only at the last moment.
const NavigationAgent* NavigationAgent::InTheWay(Vector3 direction, float reach) const {
    return FindOther(*this, [&](const NavigationAgent& other) {
        const Vector3 offset = other.Host()->Position() - Host()->Position();
        const float along = glm::dot(offset, direction);
        const float heeded = other.IsWalking() && priority < other.priority ? std::min(reach, radius) : reach;
        return along > 0 && Distance(offset, direction * std::min(along, heeded)) < radius + other.radius;
    });
}

// The direction that just clears everybody on one side: 1 is the right.
std::optional<Vector3> NavigationAgent::WayRound(Vector3 direction, float reach, float side) const {
    for (std::size_t i = 0; i <= Everybody().size(); i++) {
        const NavigationAgent* other = InTheWay(direction, reach);
        if (!other) return direction;
        const Vector3 offset = Flat(other->Host()->Position() - Host()->Position());
        const float share = (radius + other->radius + Elbow) / std::max(Length(offset), Tiny);
        const float angle = share < 1 ? glm::degrees(std::asin(share)) : 91;
        direction = AngleAxis(side * angle, {0, 1, 0}) * Normalised(offset);
    }
    return std::nullopt;
}

// False when nobody is in the way. Else it steps aside, or waits where there is no room for that.
bool NavigationAgent::GiveWay(float step) {
    const Vector3 here = Host()->Position();
    const auto corner = std::ranges::find_if(path, [&](Vector3 one) { return Distance(one, here) > Tiny; });
    if (corner == path.end()) return false;
    const Vector3 direction = Normalised(Flat(*corner - here));
    const float reach = std::min(LookAhead, std::max(step, Distance(*corner, here)));
    const NavigationAgent* other = InTheWay(direction, reach);
    if (!other) {
        progress.side = 0;
        return false;
    }
    if (progress.side == 0) progress.side = glm::cross(direction, other->Host()->Position() - here).y > 0 ? -1 : 1;
    for (int tries = 0; tries < 2; tries++, progress.side = -progress.side) {
        const std::optional<Vector3> round = WayRound(direction, reach, progress.side);
        if (!round || !HasRoomAt(here + *round * step)) continue;
        auto way = Navigation::FindPath(here + *round * step, path.back(), Areas(), usesLinks, radius);
        if (!way) continue;
        Host()->SetPosition(way->front());
        path = std::move(*way);
        return true;
    }
    return InTheWay(direction, step + Elbow);
}

void NavigationAgent::Follow(float step) {
    Vector3 position = Host()->Position();
    while (!path.empty()) {
        const float distance = Distance(position, path.front());
        if (distance > step) {
            position += (path.front() - position) * (step / distance);
            break;
        }
        step -= distance;
        position = path.front();
        path.erase(path.begin());
    }
    Host()->SetPosition(position);
}

void NavigationAgent::OnUpdate() {
    const float stride = speed * Time::Delta();
    if (!IsWalking() || stride <= 0) return;
    if (PathLength() < 2 * LookAhead && IsTaken(path.back())) AimBesideGoal();

    const float left = PathLength();
    progress.wasted += stride;
    if (left < progress.nearest - Headway) {
        progress.nearest = left;
        progress.wasted = 0;
    } else if (progress.wasted > Patience) {
        progress.squeezesUntil = progress.nearest - SqueezeLength;
    }
    const Vector3 before = Host()->Position();
    if (RemainingDistance() > stoppingDistance && (left > progress.squeezesUntil || !GiveWay(stride))) {
        Follow(std::min(stride, RemainingDistance() - stoppingDistance + Tiny));
    }
    if (RemainingDistance() <= stoppingDistance) ClearPath();

    const Vector3 way = Flat(Host()->Position() - before);
    if (!turns || Length(way) < 1e-5f) return;
    const float share = 1 - std::exp(-10 * Time::Delta());
    Host()->SetRotation(glm::slerp(Host()->Rotation(), LookRotation(way), share));
}

}  // namespace Engine
