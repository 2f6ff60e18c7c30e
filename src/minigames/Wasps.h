#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/physics/Trigger.h"
#include "engine/tween/Tween.h"

// A wasps' nest. It shakes while water touches it, and is gone when it has had enough, in one spray or in several.
class Wasps : public Engine::Component, public Engine::TriggerHandler {
public:
    static Engine::Event<> OnWaspDestroyed;

    void OnCreate() override;
    void OnTriggerEnter(Engine::Collider* other) override;
    void OnTriggerStay(Engine::Collider* other) override;
    void OnTriggerExit(Engine::Collider* other) override;

private:
    void SetWaspSpeeds(const std::vector<float>& speeds) const;
    void GiveWay();
    void LeaveBehind(Engine::SceneObject* part) const;

    Engine::Ref<Engine::SceneObject> splashParticles;
    Engine::Ref<Engine::SceneObject> idleParticles;  // its children are the swarms
    Engine::Ref<Engine::SceneObject> panal;          // the nest's body
    Engine::Ref<Engine::SceneObject> remains;        // switched on when the nest goes; may be unset
    float life = 10;                                 // seconds of water that it can still take
    std::vector<float> beeIdleVelocity{0.3f, 1};     // of each swarm
    std::vector<float> beeSplashVelocity{3, 3};

    Engine::Tween shakeTween;
    bool finished = false;

    BOOST_DESCRIBE_CLASS(Wasps, (Engine::Component), (), (),
                         (splashParticles, idleParticles, panal, remains, life, beeIdleVelocity, beeSplashVelocity))
};
