#pragma once

#include "engine/objects/Event.h"

namespace Match3Engine {

// Counts how many hold something back, and tells when the first one comes and when the last one goes.
class LockCounter {
public:
    Engine::Event<LockCounter*> OnLocked;
    Engine::Event<LockCounter*> OnUnlocked;

    void Lock();
    void Unlock(bool _forced = false);  // forced: all locks at once
    bool IsUnlocked() const { return lockCount == 0; }
    int LockCount() const { return lockCount; }

private:
    int lockCount = 0;
};

}  // namespace Match3Engine
