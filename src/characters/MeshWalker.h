#pragma once

#include "engine/physics/Navigation.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"
#include "flow/fsm/FSM.h"

// A character's legs: walks over the map's ground, looking where it goes, and then turns as it was asked to.
class MeshWalker : public Engine::Component {
public:
    // Raised once, then empty.
    Engine::Event<> OnTargetReached;

    Engine::NavigationAgent* NavAgent() const { return navAgent; }
    float NormalSpeed() const { return cachedSpeed; }
    // It has come to its place and is turning there.
    bool IsTurning() const { return fsm->currentState == &stateRotating; }

    // A speed of 0 is the normal one. Where there is no way it is placed instead, and calls back inside the call. A
    // walk that another one replaces never calls back.
    void MoveTo(Engine::Vector3 position, Engine::Quaternion rotation, float speed, Engine::Action onComplete);
    // Counts as an arrival.
    void SetPositionAndRotation(Engine::Vector3 position, Engine::Quaternion rotation);
    void CallTargetReached();

    void OnCreate() override;

private:
    // The agent moves it along the path, and this turns it the way it goes.
    class StateWalking : public FSM::State3Params<Engine::Vector3, Engine::Quaternion, float> {
    public:
        explicit StateWalking(MeshWalker& walker) : walker(walker) {}
        void Enter(Engine::Vector3 position, Engine::Quaternion rotation, float speed) override;
        void Execute() override;

    private:
        MeshWalker& walker;
        Engine::Quaternion rot{1, 0, 0, 0};  // at the end
        Engine::Vector3 cachedPos{0, 0, 0};  // a frame ago
    };

    // The turn at the end, after which it has arrived.
    class StateRotating : public FSM::State1Param<Engine::Quaternion> {
    public:
        explicit StateRotating(MeshWalker& walker) : walker(walker) {}
        void Enter(Engine::Quaternion rotation) override;
        void Exit() override { tweener.Kill(); }

    private:
        MeshWalker& walker;
        Engine::Tween tweener;
    };

    class StateIdle : public FSM::State {
    public:
        explicit StateIdle(MeshWalker& walker) : walker(walker) {}
        void Enter() override;

    private:
        MeshWalker& walker;
    };

    float cachedSpeed = 0;
    int walks = 0;  // begun so far, to notice one that a callback begins
    Engine::Ref<Engine::NavigationAgent> navAgent;
    Engine::Ref<FSM> fsm;
    StateWalking stateWalking{*this};
    StateRotating stateRotating{*this};
    StateIdle stateIdle{*this};

    BOOST_DESCRIBE_CLASS(MeshWalker, (Engine::Component), (), (), ())
};

// Marks a place that somebody walks to, for those who read the map's files.
class WalkPoint : public Engine::Component {
    BOOST_DESCRIBE_CLASS(WalkPoint, (Engine::Component), (), (), ())
};
