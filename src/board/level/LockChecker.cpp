/*
 * Counts the locks on elements, with one map entry for each element that has some. An entry
 * appears with the first lock and goes with the last, so a map that isn't empty means that
 * something is locked. The update pass clears out elements that are gone and asks the others to
 * drop lockers that no longer exist.
 */
#include "board/level/LockChecker.h"

#include "core/Debug.h"
#include "elements/Match3BoardElement.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Gemvale::Core {

REGISTER_CLASS(LockChecker)

namespace {

void LogLock(const char* change, const Match3BoardElement* element, int count) {
    Debug::Log("[LockChecker] ", change, ". Obj = ", element->Name(), ":", element->InstanceId(), ". Locks = ", count);
}

}  // namespace

// Whoever is destroyed before it has unlocked an element can't do so any more. Unlocking changes the list.
void LockChecker::OnUpdate() {
    for (auto lock = lockObjets.begin(); lock != lockObjets.end();) {
        // A copy of the key, since the entry may be erased before the key is used to find the next
        // one.
        const auto element = lock->first;
        if (element) {
            element->UnlockForGoneLockers();
        } else {
            lockObjets.erase(lock);
        }
        // Looks for the next greater key instead of moving the iterator on, because unlocking may
        // have erased this entry and made the iterator invalid.
        lock = lockObjets.upper_bound(element);
    }
}

void LockChecker::RegisterLock(Match3BoardElement* element) {
    const int count = ++lockObjets[element];
    if (activateLog) LogLock("RegisterLock", element, count);
}

void LockChecker::UnregisterLock(Match3BoardElement* element) {
    const auto held = lockObjets.find(element);
    // An unlock without a lock is reported and ignored, so a count can't go below zero here.
    if (held == lockObjets.end()) {
        Debug::LogError("Unlocking element but no had been locked first: ", element);
        return;
    }
    const int count = --held->second;
    if (count == 0) lockObjets.erase(held);
    if (activateLog) LogLock("UnregisterLock", element, count);
}

void LockChecker::CleanLocksForObject(Match3BoardElement* element) {
    Engine::StartRoutine(this, CleanLocksLater(element));
}

Engine::Routine LockChecker::CleanLocksLater(Engine::Ref<Match3BoardElement> element) {
    // Leaves time for the remaining unlocks to arrive in the ordinary way. What is still counted
    // after the second end of frame is reported and dropped.
    for (int frame = 0; frame < 2; frame++) co_await Engine::EndOfFrame();
    const auto held = lockObjets.find(element);
    if (!element || held == lockObjets.end()) co_return;
    Debug::LogError("Warning, object ", element, " is being clening pending locks: ", held->second);
    lockObjets.erase(held);
}

std::string LockChecker::DumpLocks() const {
    std::string text;
    for (const auto& [element, count] : lockObjets) {
        text += "locked: " + (element ? element->ToText() : "an element that is gone") + " by";
        if (element) {
            for (const auto& locker : element->Lockers()) {
                text += " " + (locker ? locker->ToText() : "somebody who is gone");
            }
        }
        text += "\n";
    }
    return text;
}

}  // namespace Gemvale::Core
