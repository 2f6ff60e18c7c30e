#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>

// Space is left-handed: x right, y up, z away from the viewer. Angles are in degrees; a positive turn about z runs
// counter-clockwise on screen.
namespace Engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Quaternion = glm::quat;

inline constexpr Vector3 Zero{0, 0, 0};
inline constexpr Vector3 One{1, 1, 1};

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    static Colour FromHex(std::string_view text);  // "#RRGGBB" or "#RRGGBBAA"; white when malformed
    std::string ToHex() const;
    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend bool operator==(const Colour&, const Colour&) = default;
    friend Colour operator*(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
};

// An upright rectangle, lower left corner and size.
struct Area {
    Vector2 min{0, 0};
    Vector2 size{0, 0};

    Vector2 Max() const { return min + size; }
    Vector2 Centre() const { return min + size * 0.5f; }
    bool Contains(Vector2 point) const;
    bool Overlaps(const Area& other) const;
    friend bool operator==(const Area&, const Area&) = default;
};

// A box in the world, for colliders and pictures.
struct Bounds {
    Vector3 centre{0, 0, 0};
    Vector3 size{0, 0, 0};

    Vector3 Min() const { return centre - size * 0.5f; }
    Vector3 Max() const { return centre + size * 0.5f; }
    bool Contains(Vector3 point) const;
    void Include(const Bounds& other);
};

struct Ray {
    Vector3 origin{0, 0, 0};
    Vector3 direction{0, 0, 1};

    Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    Vector3 normal{0, 0, 1};
    float distance = 0;  // of the origin from the plane, along the normal

    static Plane Through(Vector3 normal, Vector3 point);
    float DistanceTo(Vector3 point) const;
    // Where the ray's line meets the plane, also behind the ray's origin; none when they are parallel.
    bool Raycast(const Ray& ray, float& along) const;
};

Vector3 Normalised(Vector3 v);  // zero stays zero
float Length(Vector3 v);
float Distance(Vector3 a, Vector3 b);
Quaternion FromEuler(Vector3 degrees);  // turned about z, then x, then y
Vector3 ToEuler(Quaternion rotation);   // each from 0 to 360
Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
Quaternion AngleAxis(float degrees, Vector3 axis);
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);

template <class T>
T Lerp(T a, T b, float t) {
    return a + (b - a) * t;
}
template <class T>
T LerpClamped(T a, T b, float t) {
    return Lerp(a, b, t < 0 ? 0.0f : t > 1 ? 1.0f : t);
}

}  // namespace Engine
