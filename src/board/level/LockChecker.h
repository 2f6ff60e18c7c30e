#pragma once

#include <map>

#include "core/Framework.h"
#include "core/Singleton.h"

namespace Gemvale::Core {

// Knows every locked element of the board. While there is one, the level doesn't end and the board isn't reshuffled.
class LockChecker : public Singleton<LockChecker> {
public:
    bool activateLog = false;

    void OnUpdate() override;

    // Once for each of the element's lockers.
    void RegisterLock(Match3BoardElement* element);
    void UnregisterLock(Match3BoardElement* element);
    // Forgets all that the element still has at the end of the next frame.
    void CleanLocksForObject(Match3BoardElement* element);
    void Check() {}  // nobody waits for the last lock to go
    bool IsLocked() const { return !lockObjets.empty(); }
    int LockCount() const { return int(lockObjets.size()); }
    const std::map<Engine::Ref<Match3BoardElement>, int>& LockObjects() const { return lockObjets; }
    // What is locked, and by whom, one line each.
    std::string DumpLocks() const;

protected:
    std::map<Engine::Ref<Match3BoardElement>, int> lockObjets;

private:
    Engine::Routine CleanLocksLater(Engine::Ref<Match3BoardElement> element);

    BOOST_DESCRIBE_CLASS(LockChecker, (Singleton<LockChecker>), (activateLog), (), ())
};

}  // namespace Gemvale::Core
