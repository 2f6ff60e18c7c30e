#include "minigames/Wasps.h"

#include "engine/Time.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "minigames/HandTool.h"

REGISTER_CLASS(Wasps)

Engine::Event<> Wasps::OnWaspDestroyed;

namespace {

constexpr float SecondsLeftBehind = 4;

}  // namespace

void Wasps::OnCreate() {
    splashParticles->SetActive(false);
}

void Wasps::OnTriggerEnter(Engine::Collider* other) {
    if (!HandTool::Owns(other)) return;
    shakeTween.Kill();
    splashParticles->SetActive(true);
    SetWaspSpeeds(beeSplashVelocity);
    shakeTween = Engine::ShakeRotation(panal, 0.5f, {0, 0, 20}, 5, 90, true).SetLoops(-1);
}

void Wasps::OnTriggerStay(Engine::Collider* other) {
    if (finished || !HandTool::Owns(other)) return;
    life -= Engine::Time::Delta();
    if (life <= 0) GiveWay();
}

void Wasps::OnTriggerExit(Engine::Collider* other) {
    if (finished || !HandTool::Owns(other)) return;
    splashParticles->SetActive(false);
    SetWaspSpeeds(beeIdleVelocity);
    shakeTween.Kill();
    panal->SetEuler(Engine::Zero);
}

void Wasps::SetWaspSpeeds(const std::vector<float>& speeds) const {
    for (int i = 0; i < idleParticles->ChildCount() && i < std::ssize(speeds); i++) {
        idleParticles->Child(i)->Get<Engine::Particles>()->SetSpeedModifier(speeds[i]);
    }
}

void Wasps::GiveWay() {
    finished = true;
    for (auto* swarm : idleParticles->GetAllInChildren<Engine::Particles>()) {
        swarm->SetGravity({-3, -1});
        swarm->SetRate(0);
    }
    LeaveBehind(idleParticles);
    if (remains) LeaveBehind(remains);
    OnWaspDestroyed();
    Engine::Destroy(Host());
}

// At the nest's place, so that it stays in the picture and goes with the game at the latest.
void Wasps::LeaveBehind(Engine::SceneObject* part) const {
    part->SetParent(Host()->Parent());
    part->SetActive(true);
    Engine::Destroy(part, SecondsLeftBehind);
}
