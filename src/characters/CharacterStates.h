#pragma once

#include <optional>

#include "characters/animation/AnimationPlayer.h"
#include "flow/fsm/FSM.h"

class Character;

// Stands about: the main idle for some seconds, then one of its variations, and so on. It needs no exit, since the
// next request on the animation player breaks the chain.
class CharacterStateIdle : public FSM::State {
public:
    explicit CharacterStateIdle(Character& c) : c(c) {}

    std::optional<IdleAnimations> overrideIdleAnim;

    // That one, else the character's own.
    const IdleAnimations* ActiveIdle() const;

    void Enter() override { PlayMainIdle(); }

private:
    void PlayMainIdle();
    void PlayIdleBreak();

    Character& c;
};

// Plays one request, and is idle again when that is complete.
class CharacterStateAnim : public FSM::State3Params<AnimationPlayer::PlayRequest, bool, Engine::Action> {
public:
    explicit CharacterStateAnim(Character& c) : c(c) {}

    AnimationPlayer::PlayRequest request;  // the latest

    void Enter(AnimationPlayer::PlayRequest request, bool immediate, Engine::Action onDone) override;

private:
    Character& c;
    int entries = 0;  // tells two requests apart that are alike
};

// Where to, and who wants to hear of it.
struct WalkRequest {
    Engine::Vector3 position;
    Engine::Quaternion rotation;  // at the end
    float speed;                  // 0 is the normal one
    Engine::Action onComplete;
};

// Walks somewhere. When it is left early it calls back at once, and the legs go on by themselves.
class CharacterStateWalk : public FSM::State1Param<WalkRequest> {
public:
    explicit CharacterStateWalk(Character& c) : c(c) {}

    void Enter(WalkRequest request) override;
    void Execute() override;
    void Exit() override;
    // Ends the walk without a call.
    void Forget() { request.reset(); }

private:
    bool HasWalkClipBegun() const;
    void Arrive(int walk);

    Character& c;
    bool waitingWalkAnim = false;
    std::optional<WalkRequest> request;
    Engine::Ref<Engine::Clip> walkClip;
    int walks = 0;  // begun so far
};
