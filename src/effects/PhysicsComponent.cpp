/*
 * Moves its object by hand in each update while it is active, from a speed and a spin picked at
 * random. OnStart has to run before Reset, as it stores the pose and the speed that Reset
 * restores.
 */
#include "effects/PhysicsComponent.h"

#include "engine/Time.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Random.h"

REGISTER_CLASS(PhysicsComponent)

namespace {

constexpr float FramesPerSecond = 60;  // that the spin is measured in

}  // namespace

void PhysicsComponent::OnStart() {
    cachedPosition = Host()->LocalPosition();
    cachedRotation = Host()->LocalRotation();
    cachedVelocity = velocity;
    CalculateParameters();
}

void PhysicsComponent::CalculateParameters() {
    velocity.x = Engine::Random::Float(-velocity.x, velocity.x);
    rotation = Engine::Random::Float(-rotation, rotation);
}

void PhysicsComponent::SetVelocity(float newVelocity) {
    isActive = true;
    velocity.y = newVelocity;
}

void PhysicsComponent::Reset() {
    isActive = false;
    Host()->SetLocalPosition(cachedPosition);
    Host()->SetLocalRotation(cachedRotation);
    // Restored before the new draw, so that the sideways push comes from the full authored range
    // and not from the last draw.
    velocity = cachedVelocity;
    CalculateParameters();
}

void PhysicsComponent::OnUpdate() {
    if (!isActive) return;
    const float passed = Engine::Time::Delta();
    velocity += Engine::Vector2(passed, gravity * passed);  // a breeze takes it along
    Host()->SetPosition(Host()->Position() + Engine::Vector3(velocity * passed, 0));
    // Scaled by time: at 5, a frame of 1/60 second turns it by 5 degrees and one of 1/30 by 10.
    Host()->SetLocalRotation(Host()->LocalRotation() * Engine::FromEuler({0, 0, rotation * FramesPerSecond * passed}));
}
