#pragma once

#include <map>

#include "core/Framework.h"
#include "core/Singleton.h"

namespace Gemvale::Core {

// Knows every locked element of the board. While there is one, the level doesn't end and the board isn't reshuffled.
class LockChecker : public Singleton<LockChecker> {
public:
    bool activateLog = false;

    void RegisterLock(Engine::Object* owner);
    void UnregisterLock(Engine::Object* owner);
    // An element that goes while it is locked must not hold up the level's end for ever.
    void CleanLocksForObject(Engine::Object* owner);
    bool IsLocked() const { return !lockObjets.empty(); }
    int LockCount() const { return int(lockObjets.size()); }
    std::string DumpLocks() const;

protected:
    std::map<Engine::Ref<Engine::Object>, int> lockObjets;

private:
    BOOST_DESCRIBE_CLASS(LockChecker, (Singleton<LockChecker>), (activateLog), (), ())
};

}  // namespace Gemvale::Core
