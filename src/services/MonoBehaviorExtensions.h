#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Routine.h"

namespace Engine {
class ClipPlayer;
}

// Lets a component do something later. The call belongs to the component and is forgotten when its object is
// deactivated or destroyed first.
namespace MonoBehaviorExtensions {

Engine::RoutineHandle DoAfterSeconds(Engine::Component* component, float seconds, Engine::Action action);
Engine::Routine DoAfterSeconds(float seconds, Engine::Action action);  // for the caller to start
Engine::RoutineHandle DoOnNextFrame(Engine::Component* component, Engine::Action action);
Engine::RoutineHandle DoOnNextFixedUpdate(Engine::Component* component, Engine::Action action);

// Plays a clip, and calls the action when its player has fallen silent. Ends all other routines of the component, an
// earlier call of this kind included. A clip that is playing already isn't started again.
void DoAfterAnimation(Engine::Component* component, const std::string& animationName, float speed = 1,
                      Engine::Action onComplete = {}, float delay = 0);
void DoAfterAnimation(Engine::Component* component, Engine::ClipPlayer* animation, const std::string& animationName,
                      float speed = 1, Engine::Action onComplete = {}, float delay = 0);

}  // namespace MonoBehaviorExtensions
