#pragma once

#include <memory>
#include <utility>

#include "engine/objects/Event.h"

namespace Match3Engine {

// Counts how many hold something back, and tells when the first one comes and when the last one goes. Each of them
// keeps a LockHold.
class LockCounter {
public:
    // Whoever copies what has one copies no lock.
    LockCounter() = default;
    LockCounter(const LockCounter&) {}
    LockCounter& operator=(const LockCounter&) { return *this; }

    Engine::Event<LockCounter*> OnLocked;
    Engine::Event<LockCounter*> OnUnlocked;

    void Lock();
    void Unlock(bool _forced = false);  // forced: all locks at once
    bool IsUnlocked() const { return lockCount == 0; }
    int LockCount() const { return lockCount; }

private:
    friend class LockHold;

    int lockCount = 0;
    std::shared_ptr<LockCounter> self{this, [](LockCounter*) {}};  // tells the holds whether it still exists
};

// One lock on a counter, for as long as both live; a copy is one more.
//
//     hold = LockHold(counter);  // a new one is taken before the old one goes
//     hold = {};
//
// A component that is destroyed keeps its members for a while, and so gives it back in OnDestroy.
class LockHold {
public:
    LockHold() = default;  // holds nothing
    explicit LockHold(LockCounter& held) : counter(held.self) { held.Lock(); }
    LockHold(const LockHold& other) : counter(other.counter) {
        if (const auto held = counter.lock()) held->Lock();
    }
    LockHold(LockHold&& other) noexcept = default;
    LockHold& operator=(LockHold other) noexcept {
        std::swap(counter, other.counter);
        return *this;
    }
    ~LockHold() {
        if (const auto held = counter.lock()) held->Unlock();
    }

private:
    std::weak_ptr<LockCounter> counter;
};

}  // namespace Match3Engine
