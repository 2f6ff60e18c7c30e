#pragma once

#include "engine/objects/Object.h"

namespace Gemvale::Core {

// Holds up the end of the level while something is on its way that still counts for it: an effect, a tile that flies to
// its goal, a tool at work. Whoever is done releases it, and inside that call the board may come to rest.
//
// One that is forgotten, as when a routine has ended with its object, is released a frame later.
class LevelEndHold {
public:
    LevelEndHold() = default;  // holds nothing
    explicit LevelEndHold(Engine::Object* owner);
    LevelEndHold(LevelEndHold&& other) noexcept;
    LevelEndHold& operator=(LevelEndHold&& other) noexcept;
    ~LevelEndHold();

    void Release();

private:
    Engine::Ref<Engine::Object> owner;  // while it holds
};

}  // namespace Gemvale::Core
