#pragma once

#include <map>

#include "core/Framework.h"
#include "core/Singleton.h"

namespace Gemvale::Core {

// Counts who is changing the board: a falling tile, a swap, a match that is destroyed. Each has a StabilityHold. When
// the last one is done the board is stable, and everybody who waits for that hears of it, inside the release.
class StabilityChecker : public Singleton<StabilityChecker> {
public:
    Engine::Event<> OnStableBoard;
    bool activateLog = false;
    bool IsCheckingStableBoard = false;  // while OnStableBoard is raised

    void OnStart() override;
    void OnUpdate() override;

    void IncreaseLock(Engine::Object* owner);
    void DecreaseLock(Engine::Object* owner);
    // For owners that go: all their locks at once.
    void CleanLocksForObject(Engine::Object* owner);
    // The same two at the end of the next frame.
    Engine::Routine DelayedDecreaseLock(Engine::Ref<Engine::Object> owner);
    Engine::Routine CleanLocksForObjectCoroutine(Engine::Ref<Engine::Object> owner);
    // Locks that belong to nobody.
    void IncreaseLock(int quantity) { unStableLock += quantity; }
    void DecreaseLock(int quantity);
    bool IsStable() const { return unStableLock == 0; }
    // Forgets all locks, without a check. Who still holds one may release it in vain.
    void ResetLock();
    int UnStableLock() const { return unStableLock; }
    const std::map<Engine::Ref<Engine::Object>, int>& LockObjects() const { return lockObjets; }
    void Check();
    // Who keeps the board busy, one line each.
    std::string DumpLocks() const;

protected:
    std::map<Engine::Ref<Engine::Object>, int> lockObjets;
    int unStableLock = 0;  // of all owners, and of none

private:
    void Release(Engine::Ref<Engine::Object> owner, int count);

    BOOST_DESCRIBE_CLASS(StabilityChecker, (Singleton<StabilityChecker>), (activateLog), (), ())
};

}  // namespace Gemvale::Core
