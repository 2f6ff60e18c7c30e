#include "engine/Game.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/physics/KinematicBody.h"
#include "engine/physics/Trigger.h"
#include "engine/tween/Tween.h"

namespace Engine {

namespace {

// Everything that moves by itself takes its place in the frame here.
[[maybe_unused]] const bool hooked = [] {
    Game::Steps& steps = Game::EngineSteps();
    steps.tweens = [] { Tweens::Step(false); };
    steps.animation = [] {
        ClipPlayer::StepAll();
        StateMachine::StepAll();
        Tweens::Step(true);
    };
    steps.physics = [] {
        KinematicBody::BeginStep();
        Triggers::Step();
    };
    return true;
}();

}  // namespace

}  // namespace Engine
