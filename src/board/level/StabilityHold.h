#pragma once

#include "core/Framework.h"
#include "engine/objects/Object.h"

namespace Gemvale::Core {

// Keeps the board busy while its owner changes it: a falling tile has one, a swap, a match that is destroyed. Whoever
// is done releases it, and inside that call the board may come to rest, and everybody who waits for that hears of it.
//
// One that is forgotten, as when a routine has ended with its object, is released a frame later.
class StabilityHold {
public:
    StabilityHold() = default;  // holds nothing
    explicit StabilityHold(Engine::Object* owner);
    StabilityHold(StabilityHold&& other) noexcept;
    StabilityHold& operator=(StabilityHold&& other) noexcept;
    ~StabilityHold();

    void Release();

private:
    Engine::Ref<Engine::Object> owner;  // while it holds
};

}  // namespace Gemvale::Core
