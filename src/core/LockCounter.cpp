/*
 * Signals only the first lock and the return to zero; locks in between are silent.
 */
#include "core/LockCounter.h"

namespace Match3Engine {

void LockCounter::Lock() {
    if (++lockCount == 1) OnLocked(this);
}

void LockCounter::Unlock(bool _forced) {
    // Holds given back after a forced unlock may arrive here at zero.
    if (lockCount <= 0) return;
    lockCount = _forced ? 0 : lockCount - 1;
    if (lockCount == 0) OnUnlocked(this);
}

}  // namespace Match3Engine
