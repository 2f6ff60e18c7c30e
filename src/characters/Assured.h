#pragma once

#include "engine/objects/Callback.h"

// For those who must not wait for ever. Animations and walks forget their callbacks when something else takes their
// place; what this gives calls the action exactly once all the same: when it is called, or else in the frame after its
// last copy was let go. Nothing is made up for once the waiter is gone.
//
//     character->Play("Wave", {}, false, Assured(this, onComplete));
Engine::Action Assured(Engine::Object* waiter, Engine::Action action);
