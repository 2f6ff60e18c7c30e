#include "board/level/StabilityHold.h"

#include <utility>

#include "board/level/StabilityChecker.h"
#include "engine/objects/Routine.h"
#include "engine/objects/SceneObject.h"

namespace Gemvale::Core {

StabilityHold::StabilityHold(Engine::Object* owner) : owner(owner) {
    if (StabilityChecker* stability = StabilityChecker::Instance()) stability->IncreaseLock(owner);
}

StabilityHold::StabilityHold(StabilityHold&& other) noexcept : owner(std::exchange(other.owner, {})) {}

StabilityHold& StabilityHold::operator=(StabilityHold&& other) noexcept {
    std::swap(owner, other.owner);
    return *this;
}

// Emptied first: the board may come to rest inside the call, and its owner begin anew.
void StabilityHold::Release() {
    const auto holder = std::exchange(owner, {});
    auto* stability = holder.WasSet() ? StabilityChecker::Existing() : nullptr;
    if (stability) stability->DecreaseLock(holder);
}

// Not at once: those who hear that the board rests may do anything, also to whom this belongs.
StabilityHold::~StabilityHold() {
    StabilityChecker* stability = owner ? StabilityChecker::Existing() : nullptr;
    if (stability && stability->Host()->ActiveInHierarchy())
        Engine::StartRoutine(stability, stability->DelayedDecreaseLock(owner));
}

}  // namespace Gemvale::Core
