/*
 * Gives each Object a slot in one global table and a number from a running counter, and keeps the
 * table entry in step with its life. The constructor claims the slot, MarkDestroyed clears only
 * the alive flag, and the destructor empties the entry and returns the slot for reuse. Ref reads
 * the same table and tells a newcomer in a reused slot by its different number.
 */
#include "engine/objects/Object.h"

#include <cstdlib>
#include <cstring>
#include <typeinfo>
#include <vector>

#include "engine/register/Register.h"

namespace Engine {

namespace {
std::uint32_t capacity = 0;
std::uint32_t used = 1;  // slot 0 stands for "none"
std::uint32_t made = 0;

std::vector<std::uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<std::uint32_t>();
    return *slots;
}

void Grow() {
    const std::uint32_t larger = capacity ? capacity * 2 : 4096;
    auto* entries = static_cast<Slots::Entry*>(std::realloc(Slots::entries, larger * sizeof(Slots::Entry)));
    if (!entries) std::abort();
    // Only the added part is cleared: 4096 entries at first, then 4096 more on growing to 8192.
    // realloc may move the rest, so no Entry reference survives a Grow.
    std::memset(static_cast<void*>(entries + capacity), 0, (larger - capacity) * sizeof(Slots::Entry));
    Slots::entries = entries;
    capacity = larger;
}

}  // namespace

// A reference that was never set may be asked before the first object is made.
Slots::Entry* Slots::entries = nullptr;

namespace {
// Static objects of other files may come first, and they may hold references.
[[maybe_unused]] const bool ready = [] {
    if (!Slots::entries) Grow();
    return true;
}();
}  // namespace

Object::Object() {
    auto& free = FreeSlots();
    if (!free.empty()) {
        slot = free.back();
        free.pop_back();
    } else {
        if (!Slots::entries || used == capacity) Grow();
        slot = used++;
    }
    Slots::Entry& entry = Slots::entries[slot];
    // Zero marks a Ref that was never set, so the counter skips it when it wraps.
    if (++made == 0) made = 1;
    generation = entry.generation = made;
    entry.object = this;
    entry.alive = true;
}

Object::~Object() {
    Slots::Entry& entry = Slots::entries[slot];
    entry.object = nullptr;
    entry.alive = false;
    FreeSlots().push_back(slot);
}

bool Object::IsAlive() const {
    return Slots::entries[slot].alive;
}

void Object::MarkDestroyed() {
    Slots::entries[slot].alive = false;
}

const ClassInfo& Object::Class() const {
    if (!classInfo) classInfo = Register::Find(typeid(*this));
    return *classInfo;
}

std::string Object::Name() const {
    return Class().shortName;
}

std::string Object::ToText() const {
    return Name() + " (" + Class().name + ")";
}

bool IsA(const Object& object, const ClassInfo& type) {
    return object.Class().IsA(type);
}

}  // namespace Engine
