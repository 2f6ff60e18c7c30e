#include "characters/MeshWalker.h"

#include <algorithm>
#include <cmath>

#include "engine/Time.h"
#include "engine/drawing/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/KinematicBody.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

using Engine::Quaternion;
using Engine::Vector3;

REGISTER_CLASS(MeshWalker,
               .Requires<Engine::NavigationAgent>().Requires<Engine::KinematicBody>().Requires<Engine::Capsule>())
REGISTER_CLASS(WalkPoint)

namespace {

constexpr float StoppingDistance = 0.2f;
constexpr float RoundingError = 0.001f;  // by which the last step may fall short of it
constexpr float CapsuleWidening = 1.2f;
constexpr float TurnShare = 0.2f;    // of the way to its heading, each frame
constexpr float SmallestGap = 2.5f;  // degrees between heading and way that aren't worth a turn
constexpr float DegreesPerSecond = 200;

// The short way round.
Quaternion Between(Quaternion from, Quaternion to, float t) {
    return glm::normalize(Engine::Lerp(from, glm::dot(from, to) < 0 ? -to : to, t));
}

float DegreesBetween(Quaternion a, Quaternion b) {
    return glm::degrees(2 * std::acos(std::min(std::abs(glm::dot(a, b)), 1.0f)));
}

std::string PlaceText(Vector3 point) {
    return Engine::Format("({0:F1}, {1:F1}, {2:F1})", point.x, point.y, point.z);
}

}  // namespace

void MeshWalker::OnCreate() {
    fsm = Host()->AddComponent<FSM>();
    navAgent = Get<Engine::NavigationAgent>();
    navAgent->SetTurns(false);
    navAgent->SetUsesLinks(false);
    navAgent->SetStoppingDistance(StoppingDistance);
    cachedSpeed = navAgent->Speed();

    auto* capsule = Get<Engine::Capsule>();
    capsule->SetRadius(navAgent->Radius() * CapsuleWidening);
    capsule->SetHeight(navAgent->Height());
    capsule->SetCentre({0, navAgent->Height() / 2, 0});
    capsule->SetIsTrigger(true);
    Host()->SetLayer(Engine::LayerIndex("Character"));
}

void MeshWalker::MoveTo(Vector3 position, Quaternion rotation, float speed, Engine::Action onComplete) {
    const int walk = ++walks;
    navAgent->SetEnabled(true);  // those who stay where they are have switched it off
    fsm->ChangeState(&stateWalking, position, rotation, speed > 0 ? speed : cachedSpeed);
    if (walks != walk || fsm->currentState != &stateWalking) {
        onComplete();
        return;
    }
    OnTargetReached.Clear();
    OnTargetReached.Add(this, std::move(onComplete));
}

void MeshWalker::SetPositionAndRotation(Vector3 position, Quaternion rotation) {
    Host()->SetRotation(rotation);
    if (!navAgent->Warp(position)) {
        Engine::Log::Error(
            Engine::Format("{0} can not be warped at position {1}", Host()->Name(), PlaceText(position)));
        Host()->SetPosition(position);
    }
    CallTargetReached();
}

void MeshWalker::CallTargetReached() {
    const int walk = walks;
    std::exchange(OnTargetReached, {}).Raise();
    if (walks == walk) fsm->ChangeState(&stateIdle);
}

void MeshWalker::StateWalking::Enter(Vector3 position, Quaternion rotation, float speed) {
    rot = rotation;
    cachedPos = walker.Host()->Position();
    Engine::NavigationAgent& agent = *walker.navAgent;
    agent.SetSpeed(speed);
    const std::optional<Vector3> nearest = Engine::Navigation::NearestPoint(position, agent.Areas());
    if (auto path = nearest ? agent.FindPath(*nearest) : std::nullopt) {
        agent.SetPath(std::move(*path));
        agent.SetStopped(false);
        return;
    }
    const Vector3 target = nearest.value_or(position);
    Engine::Log::Error(Engine::Format("{0} can not navegate from {2} to {1}", walker.Host()->Name(), PlaceText(target),
                                      PlaceText(cachedPos)));
    walker.SetPositionAndRotation(target, rotation);
}

void MeshWalker::StateWalking::Execute() {
    if (walker.navAgent->RemainingDistance() <= walker.navAgent->StoppingDistance() + RoundingError) {
        fsm->ChangeState(&walker.stateRotating, rot);
        return;
    }
    Engine::SceneObject& object = *walker.Host();
    Vector3 motion = object.Position() - std::exchange(cachedPos, object.Position());
    motion.y = 0;
    if (motion == Engine::Zero) return;
    const Quaternion now = object.Rotation(), ahead = Engine::LookRotation(motion);
    if (DegreesBetween(now, ahead) > SmallestGap) {
        object.SetRotation(Between(now, ahead, Engine::Time::Approach(TurnShare)));
    }
}

void MeshWalker::StateRotating::Enter(Quaternion rotation) {
    Engine::SceneObject* object = walker.Host();
    const Quaternion start = object->Rotation();
    const auto turn = [object, start, rotation](float t) { object->SetRotation(Between(start, rotation, t)); };
    tweener = Engine::Value(&walker, 0.0f, 1.0f, DegreesBetween(start, rotation) / DegreesPerSecond, turn)
                  .SetEase(Engine::Ease::OutQuad)
                  .OnComplete({&walker, &MeshWalker::CallTargetReached});
}

void MeshWalker::StateIdle::Enter() {
    if (walker.Enabled()) walker.navAgent->SetStopped(true);
}
