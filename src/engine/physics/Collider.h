#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

struct RayHit {
    Vector3 point{0, 0, 0};
    float distance = 0;
};

// A shape in the world that can be touched. It hinders nobody; as a trigger it tells what enters it.
class Collider : public Component {
public:
    bool IsTrigger() const { return isTrigger; }
    void SetIsTrigger(bool value) { isTrigger = value; }
    Vector3 Centre() const { return centre; }
    void SetCentre(Vector3 value) { centre = value; }

    // Upright box around it in the world.
    virtual Engine::Bounds Bounds() const = 0;
    // Whether the ray meets it, and where first.
    virtual bool Raycast(const Ray& ray, RayHit& hit, float maxDistance = 1e9f) const = 0;
    // The point in it that is nearest to this one; the point itself when it is inside.
    virtual Vector3 ClosestPoint(Vector3 world) const = 0;
    bool Overlaps(const Collider& other) const;

    // All that are active and enabled, the latest last.
    static const std::vector<Collider*>& AllEnabled();

    void OnEnable() override;
    void OnDisable() override;

protected:
    bool isTrigger = false;
    Vector3 centre{0, 0, 0};

private:
    BOOST_DESCRIBE_CLASS(Collider, (Component), (), (isTrigger, centre), ())
};

class BoxCollider : public Collider {
public:
    Vector3 Size() const { return size; }
    void SetSize(Vector3 value) { size = value; }

    Engine::Bounds Bounds() const override;
    bool Raycast(const Ray& ray, RayHit& hit, float maxDistance = 1e9f) const override;
    Vector3 ClosestPoint(Vector3 world) const override;

private:
    Vector3 size{1, 1, 1};

    BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (), (), (size))
};

// Upright, with round ends; the height counts them in.
class Capsule : public Collider {
public:
    float Radius() const { return radius; }
    void SetRadius(float value) { radius = value; }
    float Height() const { return height; }
    void SetHeight(float value) { height = value; }

    Engine::Bounds Bounds() const override;
    bool Raycast(const Ray& ray, RayHit& hit, float maxDistance = 1e9f) const override;
    Vector3 ClosestPoint(Vector3 world) const override;

private:
    float radius = 0.5f;
    float height = 2;

    BOOST_DESCRIBE_CLASS(Capsule, (Collider), (), (), (radius, height))
};

}  // namespace Engine
