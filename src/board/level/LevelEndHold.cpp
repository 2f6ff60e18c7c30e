#include "board/level/LevelEndHold.h"

#include <utility>

#include "board/level/Match3BoardGameLogic.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core {

LevelEndHold::LevelEndHold(Engine::Object* owner) {
    if (!Match3BoardGameLogic::IsInstanceValid()) return;
    this->owner = owner;
    Match3BoardGameLogic::Instance()->IncrementCanWinLoseGame(owner);
}

LevelEndHold::LevelEndHold(LevelEndHold&& other) noexcept : owner(std::exchange(other.owner, {})) {}

LevelEndHold& LevelEndHold::operator=(LevelEndHold&& other) noexcept {
    std::swap(owner, other.owner);
    return *this;
}

// Emptied first: the level may end inside the call. An owner can still do it while it is being destroyed.
void LevelEndHold::Release() {
    if (Engine::Object* holder = std::exchange(owner, {}).Readable()) Match3BoardGameLogic::GiveLevelEndBack(holder);
}

// Not at once: those who hear that the board rests may do anything, also to whom this belongs.
LevelEndHold::~LevelEndHold() {
    if (!owner || !Match3BoardGameLogic::IsInstanceValid()) return;
    Engine::After(Match3BoardGameLogic::Instance(), 0,
                  [holder = owner] { Match3BoardGameLogic::GiveLevelEndBack(holder); });
}

}  // namespace Gemvale::Core
