/*
 * Tests boxes and capsules against rays, points and each other. Rays and points are brought into
 * the host's own space, where the shapes stand straight, and the answers go back as world points
 * or as distances along the world ray. Overlaps needs only Bounds and ClosestPoint, so it works
 * for every pair of shapes. Enabling and disabling keep the shared list that AllEnabled gives out.
 */
#include "engine/physics/Collider.h"

namespace Engine {

REGISTER_CLASS(Collider)
REGISTER_CLASS(BoxCollider)
REGISTER_CLASS(Capsule)

namespace {

std::vector<Collider*> enabledColliders;

// The ray as the object sees it. Distances along it stay those of the world.
Ray LocalRay(const SceneObject* object, const Ray& ray) {
    // The direction must not be normalised here. In an object of scale 2 a direction of length 1
    // becomes 0.5, so distance 4 covers 2 local units, which are 4 in the world.
    return {object->PointToLocal(ray.origin), object->VectorToLocal(ray.direction)};
}

bool Take(const Ray& ray, float distance, float maxDistance, RayHit& hit) {
    if (distance > maxDistance) return false;
    hit = {ray.At(distance), distance};
    return true;
}

// Where the line first meets a ball; none when it passes by.
std::optional<float> MeetBall(const Ray& ray, Vector3 centre, float radius) {
    const Vector3 way = ray.origin - centre;
    const float a = glm::dot(ray.direction, ray.direction);
    const float b = glm::dot(way, ray.direction);
    // Solves a·t² + 2b·t + c = 0. From x = -3 towards a ball of radius 1 at the origin, a = 1, b =
    // -3 and c = 8, so root is 1 and the distance (3 - 1) / 1 = 2.
    const float root = b * b - a * (glm::dot(way, way) - radius * radius);
    // The direction is zero when a vertical ray has been flattened for the side of a capsule. A
    // result below 0 lies behind the start and is left to the caller.
    if (root < 0 || a <= 0) return std::nullopt;
    return (-b - std::sqrt(root)) / a;
}

}  // namespace

const std::vector<Collider*>& Collider::AllEnabled() {
    return enabledColliders;
}

void Collider::OnEnable() {
    enabledColliders.push_back(this);
}

void Collider::OnDisable() {
    std::erase(enabledColliders, this);
}

bool Collider::Overlaps(const Collider& other) const {
    const Engine::Bounds mine = Bounds();
    const Engine::Bounds its = other.Bounds();
    // Gap on each axis: sizes 2 and 4 with centres 3.5 apart leave 3.5 - 3 = 0.5. A gap of 0 still
    // goes on to the exact test.
    const Vector3 apart = glm::abs(mine.centre - its.centre) - (mine.size + its.size) * 0.5f;
    if (apart.x > 0 || apart.y > 0 || apart.z > 0) return false;
    // Going to and fro between the nearest points of two convex shapes ends where they are closest.
    Vector3 point = its.centre;
    for (int i = 0; i < 32; i++) {
        const Vector3 here = ClosestPoint(point);
        const Vector3 there = other.ClosestPoint(here);
        if (Distance(here, there) < 1e-4f) return true;
        // No progress since the last round: this is the closest pair, and it is apart.
        if (there == point) return false;
        point = there;
    }
    return false;
}

Bounds BoxCollider::Bounds() const {
    const glm::mat4& world = Host()->WorldMatrix();
    Vector3 half{0, 0, 0};
    // Each column is one turned and scaled axis of the box; their absolute shares add up to the
    // half size. A unit box turned by 45 degrees about y becomes about 1.41 wide.
    for (int axis = 0; axis < 3; axis++) half += glm::abs(Vector3(world[axis])) * size[axis] * 0.5f;
    return {Host()->PointToWorld(centre), half * 2.0f};
}

bool BoxCollider::Raycast(const Ray& ray, RayHit& hit, float maxDistance) const {
    const Ray local = LocalRay(Host(), ray);
    // Starting at 0 makes a ray that begins inside hit at distance 0.
    float enter = 0;
    float leave = maxDistance;
    for (int axis = 0; axis < 3; axis++) {
        const float from = centre[axis] - size[axis] / 2 - local.origin[axis];
        const float to = from + size[axis];
        const float speed = local.direction[axis];
        // Parallel to this pair of faces: either between them all the way, which sets no limit, or
        // a miss.
        if (std::abs(speed) < 1e-9f) {
            if (from > 0 || to < 0) return false;
            continue;
        }
        // A negative speed meets the far face first, hence min and max. From x = -3 with speed 1,
        // a unit box at the origin is entered at 2.5 and left at 3.5.
        enter = std::max(enter, std::min(from / speed, to / speed));
        leave = std::min(leave, std::max(from / speed, to / speed));
    }
    return enter <= leave && Take(ray, enter, maxDistance, hit);
}

Vector3 BoxCollider::ClosestPoint(Vector3 world) const {
    const Vector3 local = Host()->PointToLocal(world);
    return Host()->PointToWorld(glm::clamp(local, centre - size * 0.5f, centre + size * 0.5f));
}

Bounds Capsule::Bounds() const {
    const glm::mat4& matrix = Host()->WorldMatrix();
    const float scale = Length(Vector3(matrix[0]));
    // Half the length between the centres of the round ends. A height below the diameter gives 0,
    // which makes it a ball.
    const float straight = std::max(0.0f, height / 2 - radius);
    return {Host()->PointToWorld(centre), (glm::abs(Vector3(matrix[1])) * straight + Vector3(radius * scale)) * 2.0f};
}

bool Capsule::Raycast(const Ray& ray, RayHit& hit, float maxDistance) const {
    const Ray local = LocalRay(Host(), ray);
    const float straight = std::max(0.0f, height / 2 - radius);
    std::optional<float> first;
    const auto consider = [&](std::optional<float> distance) {
        if (distance && *distance >= 0 && (!first || *distance < *first)) first = distance;
    };
    // The side is a circle when seen from above.
    const Vector3 flat{1, 0, 1};
    if (const auto side = MeetBall({local.origin * flat, local.direction * flat}, centre * flat, radius)) {
        // The circle has no ends, so a hit above or below the straight part is dropped and the end
        // balls decide.
        if (std::abs(local.At(*side).y - centre.y) <= straight) consider(side);
    }
    consider(MeetBall(local, centre + Vector3(0, straight, 0), radius));
    consider(MeetBall(local, centre - Vector3(0, straight, 0), radius));
    // ClosestPoint gives back the very same point when it is inside, so the exact comparison is
    // enough.
    if (ClosestPoint(ray.origin) == ray.origin) first = 0;
    return first && Take(ray, *first, maxDistance, hit);
}

Vector3 Capsule::ClosestPoint(Vector3 world) const {
    const Vector3 local = Host()->PointToLocal(world);
    const float straight = std::max(0.0f, height / 2 - radius);
    const Vector3 middle = centre + Vector3(0, std::clamp(local.y - centre.y, -straight, straight), 0);
    const Vector3 way = local - middle;
    const float distance = Length(way);
    // Inside, which also keeps a distance of 0 out of the division.
    return distance <= radius ? world : Host()->PointToWorld(middle + way * (radius / distance));
}

}  // namespace Engine
