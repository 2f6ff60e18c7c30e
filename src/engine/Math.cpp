/*
 * Colour, rectangle, box, plane and rotation arithmetic. Much of it rests on Normalised, which
 * turns very short vectors into zero instead of dividing by almost nothing, and callers test for
 * that zero. FromEuler and ToEuler belong together: a change to the order of turns in one must be
 * matched in the other.
 */
#include "engine/Math.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/trigonometric.hpp>

namespace Engine {

namespace {
int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}
}  // namespace

Colour Colour::FromHex(std::string_view text) {
    if (!text.empty() && text[0] == '#') text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return {};
    // Alpha starts at 1, so six digits give an opaque colour: "#FF8000" becomes 1, 128/255, 0, 1.
    float parts[4] = {1, 1, 1, 1};
    for (std::size_t i = 0; i < text.size(); i += 2) {
        const int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
        if (high < 0 || low < 0) return {};
        parts[i / 2] = float(high * 16 + low) / 255.0f;
    }
    return {parts[0], parts[1], parts[2], parts[3]};
}

std::string Colour::ToHex() const {
    // Clamping keeps each part to two digits, so the text with its closing null fits the 10
    // characters exactly. 0.5 gives 127.5, rounded to 128 and written as 80.
    const auto byte = [](float part) { return int(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)); };
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(r), byte(g), byte(b), byte(a));
    return text;
}

bool Area::Contains(Vector2 point) const {
    return point.x >= min.x && point.y >= min.y && point.x <= min.x + size.x && point.y <= min.y + size.y;
}

bool Area::Overlaps(const Area& other) const {
    // Strict, unlike Contains, which counts the border as inside: areas from 0 to 1 and from 1 to
    // 2 only touch and don't overlap.
    return min.x < other.min.x + other.size.x && other.min.x < min.x + size.x && min.y < other.min.y + other.size.y &&
           other.min.y < min.y + size.y;
}

bool Bounds::Contains(Vector3 point) const {
    // The doubled offset is compared with the full size: with size 2, a point 1 from the centre
    // gives 2 and is still inside.
    const Vector3 offset = glm::abs(point - centre) * 2.0f;
    return offset.x <= size.x && offset.y <= size.y && offset.z <= size.z;
}

void Bounds::Include(const Bounds& other) {
    // Both corners are worked out before centre changes, since Min and Max derive from it. Bounds
    // of size zero still count as a point, so a default one draws in the origin.
    const Vector3 low = glm::min(Min(), other.Min()), high = glm::max(Max(), other.Max());
    centre = (low + high) * 0.5f;
    size = high - low;
}

Plane Plane::Through(Vector3 normal, Vector3 point) {
    normal = Normalised(normal);
    // The minus makes DistanceTo zero at the point: up through height 2 gives distance -2, and a
    // point at height 5 is then 3 away.
    return {normal, -glm::dot(normal, point)};
}

float Plane::DistanceTo(Vector3 point) const {
    return glm::dot(normal, point) + distance;
}

bool Plane::Raycast(const Ray& ray, float& along) const {
    const float slope = glm::dot(ray.direction, normal);
    along = 0;
    if (std::abs(slope) < 1e-6f) return false;
    // Counted in lengths of the direction, which needn't be 1. For the plane z = 0, an origin at z
    // = -4 and a direction of z = 2, it is 4 / 2 = 2.
    along = -DistanceTo(ray.origin) / slope;
    return true;
}

Vector3 Normalised(Vector3 v) {
    const float length = glm::length(v);
    return length > 1e-5f ? v / length : Zero;
}

float Length(Vector3 v) {
    return glm::length(v);
}
float Distance(Vector3 a, Vector3 b) {
    return glm::distance(a, b);
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = Normalised(axis);
    return unit == Zero ? Quaternion(1, 0, 0, 0) : glm::angleAxis(glm::radians(degrees), unit);
}

Quaternion FromEuler(Vector3 degrees) {
    // The rightmost factor turns first.
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 ToEuler(Quaternion q) {
    const glm::mat3 m = glm::mat3_cast(q);  // columns
    // Rounding can push the value slightly past 1, for which asin would give NaN.
    const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles;
    angles.x = std::asin(sine);
    if (std::abs(sine) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {
        // Looking straight up or down, turns about y and z have the same axis and can't be told
        // apart, so z is set to 0 and y takes the whole turn.
        angles.y = std::atan2(-m[0][2], m[0][0]);
        angles.z = 0;
    }
    const auto round = [](float radians) {
        float degrees = glm::degrees(radians);
        // Without this, a rounding error just below zero would come out as almost 360. A true -90
        // becomes 270.
        if (std::abs(degrees) < 1e-4f) return 0.0f;
        return degrees < 0 ? degrees + 360 : degrees;
    };
    return {round(angles.x), round(angles.y), round(angles.z)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
    if (Normalised(forward) == Zero) return {1, 0, 0, 0};
    // An up along forward leaves the roll undefined, so another axis steps in: z for a steep
    // forward such as (0, 1, 0), y otherwise.
    if (glm::length(glm::cross(forward, up)) < 1e-5f)
        up = std::abs(forward.y) > 0.9f ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
    return glm::quatLookAtLH(Normalised(forward), Normalised(up));
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
    const Vector3 a = Normalised(from), b = Normalised(to);
    const float angle = glm::degrees(std::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f)));
    // The angle itself runs from 0 to 180; the axis gives the sign. From x to y is 90 about +z and
    // -90 about -z.
    return glm::dot(axis, glm::cross(a, b)) < 0 ? -angle : angle;
}

}  // namespace Engine
