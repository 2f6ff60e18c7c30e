#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Lets a small thing fall away with a push to one side and a spin, such as a sign that is taken off.
class PhysicsComponent : public Engine::Component {
public:
    float gravity = -0.01f;
    Engine::Vector2 velocity{0.05f, 0.15f};  // to the side at most, and upwards at first
    float rotation = 5;                      // degrees in a sixtieth of a second, at most
    bool isActive = false;

    void ActivatePhysics() { isActive = true; }
    void SetVelocity(float newVelocity);
    // Back to where it was before it fell.
    void Reset();
    void CalculateParameters();

    void OnStart() override;
    void OnUpdate() override;

private:
    Engine::Vector3 cachedPosition{0, 0, 0};
    Engine::Quaternion cachedRotation{1, 0, 0, 0};
    Engine::Vector2 cachedVelocity{0, 0};

    BOOST_DESCRIBE_CLASS(PhysicsComponent, (Engine::Component), (gravity, velocity, rotation, isActive), (), ())
};
