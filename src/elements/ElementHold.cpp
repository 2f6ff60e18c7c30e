/*
 * Takes a lock, and if asked a retention, on an element for one owner and gives both back when the
 * hold is released or destroyed.
 */
#include "elements/ElementHold.h"

#include <utility>

#include "elements/Match3BoardElement.h"

namespace Gemvale::Core::BoardElement {

ElementHold::ElementHold(Match3BoardElement* element, Engine::Object* owner) : owner(owner) {
    // If the owner has locked the element already, the new hold has no lock, so its end doesn't
    // undo the earlier one.
    if (!element || element->IsLockedBy(owner)) return;
    locked = element;
    element->Lock(owner);
}

ElementHold ElementHold::Retaining(Match3BoardElement* element, Engine::Object* owner) {
    ElementHold hold(element, owner);
    if (element) element->Retain(owner, false);
    hold.retained = element;
    return hold;
}

ElementHold::ElementHold(ElementHold&& other) noexcept
    : owner(std::exchange(other.owner, {})),
      locked(std::exchange(other.locked, {})),
      retained(std::exchange(other.retained, {})) {}

ElementHold& ElementHold::operator=(ElementHold&& other) noexcept {
    // The old hold passes to other; in an assignment from a temporary it is released there at
    // once.
    std::swap(owner, other.owner);
    std::swap(locked, other.locked);
    std::swap(retained, other.retained);
    return *this;
}

// An owner can still do it while it is being destroyed.
void ElementHold::Release() {
    Engine::Object* holder = std::exchange(owner, {}).Readable();
    const auto wasRetained = std::exchange(retained, {});
    const auto wasLocked = std::exchange(locked, {});
    // Skipped if someone else has come to retain it.
    if (wasRetained && wasRetained->owner == holder) wasRetained->Release(holder);
    if (wasLocked && wasLocked->IsLockedBy(holder)) wasLocked->Unlock(holder);
}

bool ElementHold::IsOn(const Match3BoardElement* element) const {
    return locked == element;
}

}  // namespace Gemvale::Core::BoardElement
