/*
 * Keeps a lock count per owner and a total beside it, and raises OnStableBoard when a release
 * brings the total to zero. Releases that name an owner go through Release, which settles the
 * owner's entry first and then lowers the total, where Check decides whether to tell the
 * listeners. Locks without an owner change the total alone, so it can be higher than the sum of
 * the entries.
 */
#include "board/level/StabilityChecker.h"

#include <algorithm>

#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "engine/register/Register.h"

namespace Gemvale::Core {

REGISTER_CLASS(StabilityChecker)

namespace {

void LogLock(const char* change, const Engine::Object* owner, int count) {
    Debug::Log("[StabilityChecker] ", change, ". Obj = ", owner->Name(), ": Type = ", owner->Class().name,
               ". ID = ", owner->InstanceId(), ". Locks = ", count);
}

}  // namespace

void StabilityChecker::OnStart() {
    // Elsewhere in this class a check follows a release, so a board on which nobody took a lock is
    // found stable through this event.
    if (auto* logic = Match3BoardGameLogic::Existing()) {
        logic->OnStartGame.Add(this, &StabilityChecker::Check);
    }
}

// Whoever is destroyed while it holds a lock can't give it back any more.
void StabilityChecker::OnUpdate() {
    const auto isGone = [](const auto& lock) { return !lock.first; };
    // The search starts again after each release: the entry is erased, and listeners may change
    // the map, so no iterator is kept across the call.
    for (auto lost = std::find_if(lockObjets.begin(), lockObjets.end(), isGone); lost != lockObjets.end();
         lost = std::find_if(lockObjets.begin(), lockObjets.end(), isGone)) {
        Debug::LogError("[StabilityChecker] Gone without releasing its locks: ", lost->first);
        Release(lost->first, lost->second);
    }
}

void StabilityChecker::IncreaseLock(Engine::Object* owner) {
    if (!owner || !owner->IsAlive()) Debug::LogError("cuidao");
    const int count = ++lockObjets[owner];
    unStableLock++;
    if (activateLog && owner) LogLock("IncreaseLock", owner, count);
}

void StabilityChecker::DecreaseLock(Engine::Object* owner) {
    const bool isThere = owner && owner->IsAlive();
    // Has to come before lockObjets[owner] is read, which would add an entry. It also keeps a late
    // release after ResetLock from lowering a total that now belongs to others.
    if (!lockObjets.contains(owner)) {
        if (isThere) {
            Debug::LogError("DecreaseLock sin increase Owner = ", owner, " . Id = ", owner->InstanceId());
        } else {
            Debug::LogError("DecreaseLock sin increase. OWNER NULL");
        }
        return;
    }
    if (activateLog && isThere) LogLock("DecreaseLock", owner, lockObjets[owner] - 1);
    if (activateLog && !isThere) Debug::LogError("[StabilityChecker] DecreaseLock. Obj = NULL");
    Release(owner, 1);
}

void StabilityChecker::CleanLocksForObject(Engine::Object* owner) {
    const auto held = lockObjets.find(owner);
    if (held == lockObjets.end()) return;
    Debug::LogError("Warning, object ", owner, " is being clening pending stability locks: ", held->second,
                    " ID = ", held->first.Id());
    Release(owner, held->second);
}

// The owner is taken by value, as OnUpdate passes the key of the very entry that is erased here.
void StabilityChecker::Release(Engine::Ref<Engine::Object> owner, int count) {
    // With 3 locks, releasing 1 leaves an entry of 2, releasing 3 removes it.
    if ((lockObjets[owner] -= count) == 0) lockObjets.erase(owner);
    DecreaseLock(count);
}

void StabilityChecker::DecreaseLock(int quantity) {
    // At zero already, a surplus release ends here and doesn't raise the event again.
    if (quantity <= 0 || unStableLock <= 0) return;
    unStableLock = std::max(unStableLock - quantity, 0);
    Check();
}

Engine::Routine StabilityChecker::DelayedDecreaseLock(Engine::Ref<Engine::Object> owner) {
    for (int frame = 0; frame < 2; frame++) co_await Engine::EndOfFrame();
    // The owner may have been destroyed during the wait; its entry is then left to OnUpdate.
    if (owner) DecreaseLock(owner);
}

Engine::Routine StabilityChecker::CleanLocksForObjectCoroutine(Engine::Ref<Engine::Object> owner) {
    for (int frame = 0; frame < 2; frame++) co_await Engine::EndOfFrame();
    if (owner) CleanLocksForObject(owner);
}

void StabilityChecker::ResetLock() {
    lockObjets.clear();
    unStableLock = 0;
}

void StabilityChecker::Check() {
    // A listener that takes a lock and gives it back gets here again, and must not raise the event
    // inside itself.
    if (IsCheckingStableBoard || !IsStable()) return;
    IsCheckingStableBoard = true;
    OnStableBoard();
    IsCheckingStableBoard = false;
}

std::string StabilityChecker::DumpLocks() const {
    std::string text;
    for (const auto& [owner, count] : lockObjets) {
        text += "busy: " + (owner ? owner->ToText() : "somebody who is gone") + " x" + std::to_string(count) + "\n";
    }
    return text;
}

}  // namespace Gemvale::Core
