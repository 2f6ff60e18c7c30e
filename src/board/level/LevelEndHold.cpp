#include "board/level/LevelEndHold.h"

#include <utility>

#include "board/level/Match3BoardGameLogic.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core {

namespace {
// Who holds it may outlive the level.
void GiveBack(Engine::Object* owner) {
    if (auto* logic = Match3BoardGameLogic::Existing()) logic->DecrementCanWinLoseGame(owner);
}
}  // namespace

LevelEndHold::LevelEndHold(Engine::Object* owner) {
    auto* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    this->owner = owner;
    logic->IncrementCanWinLoseGame(owner);
}

LevelEndHold::LevelEndHold(LevelEndHold&& other) noexcept : owner(std::exchange(other.owner, {})) {}

LevelEndHold& LevelEndHold::operator=(LevelEndHold&& other) noexcept {
    std::swap(owner, other.owner);
    return *this;
}

// Emptied first: the level may end inside the call. An owner can still do it while it is being destroyed.
void LevelEndHold::Release() {
    if (Engine::Object* holder = std::exchange(owner, {}).Readable()) GiveBack(holder);
}

// Not at once: those who hear that the board rests may do anything, also to whom this belongs.
LevelEndHold::~LevelEndHold() {
    auto* logic = owner ? Match3BoardGameLogic::Existing() : nullptr;
    if (logic) Engine::After(logic, 0, [holder = owner] { GiveBack(holder); });
}

}  // namespace Gemvale::Core
