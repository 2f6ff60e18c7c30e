/*
 * Runs an action later by wrapping it in a routine that waits first and then calls it. The
 * component overloads hand that routine to Engine::StartRoutine, and the routine holds the action
 * while it waits. DoAfterAnimation first sets up the clip, then waits for the player.
 */
#include "services/MonoBehaviorExtensions.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Component.h"
#include "engine/system/Log.h"

namespace MonoBehaviorExtensions {

namespace {

Engine::Routine OnNextFrame(Engine::Action action) {
    co_await Engine::NextFrame();
    action();
}

Engine::Routine OnNextFixedUpdate(Engine::Action action) {
    co_await Engine::NextFixedStep();
    action();
}

// Watches the whole player, so another clip started meanwhile prolongs the wait. A player that is
// gone ends the wait too, and onComplete still runs.
Engine::Routine WhenSilent(Engine::Ref<Engine::ClipPlayer> animation, Engine::Action onComplete) {
    while (animation && animation->IsPlaying()) co_await Engine::NextFrame();
    onComplete();
}

}  // namespace

Engine::Routine DoAfterSeconds(float seconds, Engine::Action action) {
    co_await Engine::Seconds(seconds);
    action();
}

Engine::RoutineHandle DoAfterSeconds(Engine::Component* component, float seconds, Engine::Action action) {
    return Engine::StartRoutine(component, DoAfterSeconds(seconds, std::move(action)));
}

Engine::RoutineHandle DoOnNextFrame(Engine::Component* component, Engine::Action action) {
    return Engine::StartRoutine(component, OnNextFrame(std::move(action)));
}

Engine::RoutineHandle DoOnNextFixedUpdate(Engine::Component* component, Engine::Action action) {
    return Engine::StartRoutine(component, OnNextFixedUpdate(std::move(action)));
}

void DoAfterAnimation(Engine::Component* component, const std::string& animationName, float speed,
                      Engine::Action onComplete, float delay) {
    DoAfterAnimation(component, component->GetInChildren<Engine::ClipPlayer>(), animationName, speed,
                     std::move(onComplete), delay);
}

void DoAfterAnimation(Engine::Component* component, Engine::ClipPlayer* animation, const std::string& animationName,
                      float speed, Engine::Action onComplete, float delay) {
    Engine::ClipState* clip = animation ? animation->State(animationName) : nullptr;
    // Without a player or clip the action runs at once, and the component's other routines go on.
    if (!clip) {
        Engine::Log::Error("Animation " + animationName + " not found in " + component->Name());
        onComplete();
        return;
    }
    clip->SetSpeed(speed);
    if (!clip->IsPlaying()) {
        // The delay moves the start outside the clip: with delay 0.5, speed 1 starts at -0.5,
        // while speed -1 starts a clip of length 2 at 2.5 and runs back.
        clip->SetTime(speed > 0 ? -delay : clip->Length() + delay);
        animation->Play(animationName);
    }
    // Has to come before StartRoutine, or the new wait would be stopped as well.
    Engine::StopAllRoutines(component);
    Engine::StartRoutine(component, WhenSilent(animation, std::move(onComplete)));
}

}  // namespace MonoBehaviorExtensions
