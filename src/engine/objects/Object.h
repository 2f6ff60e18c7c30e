#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>

namespace Engine {

class ClassInfo;

// Root of everything that can be referred to: scene objects, components, assets, and parts of game code that subscribe
// to events. Identity is a slot and the number of the object that was made in it, which stay valid as a key when the
// object is long gone.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Unique in this run of the program.
    std::int64_t InstanceId() const { return (std::int64_t(generation) << 32) | slot; }
    const ClassInfo& Class() const;
    virtual std::string Name() const;
    // Name and class, as logs show it.
    std::string ToText() const;

    // False once the object has been destroyed; its memory may live on until the scene changes.
    bool IsAlive() const;

    // Ends the object's life for everybody who holds a Ref; its fields stay readable. Called by the engine's removal.
    void MarkDestroyed();

private:
    template <class T>
    friend class Ref;
    friend class Copier;

    std::uint32_t slot;
    std::uint32_t generation;  // counts all objects that were ever made
    mutable const ClassInfo* classInfo = nullptr;
    Object* copy = nullptr;  // while a tree is being copied: what this object became
};

namespace Slots {
struct Entry {
    Object* object = nullptr;      // while its memory stands
    std::uint32_t generation = 0;  // of the object in the slot
    bool alive = false;
};
// Never freed: objects that outlive their scene, and the program's end, still hold references.
extern Entry* entries;
}  // namespace Slots

// A reference to an object that may be destroyed at any time. It tests false and converts to none from then on, but
// the object's plain fields can still be read through -> until the scene changes (or thousands of others have gone).
template <class T>
class Ref {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(const T* object) {
        if (!object) return;
        const Object* base = AsObject(object);
        slot = base->slot;
        generation = base->generation;
    }
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : slot(other.slot), generation(other.generation) {}

    explicit operator bool() const { return Entry().generation == generation && Entry().alive && generation != 0; }
    // The living object, or none.
    operator T*() const { return *this ? Readable() : nullptr; }
    // The object while its memory stands, destroyed or not.
    T* Readable() const {
        const Slots::Entry& entry = Entry();
        if (generation == 0 || entry.generation != generation || !entry.object) return nullptr;
        if constexpr (std::is_base_of_v<Object, T>) {
            return static_cast<T*>(entry.object);
        } else {
            return dynamic_cast<T*>(entry.object);
        }
    }
    T* operator->() const { return Readable(); }
    T& operator*() const { return *Readable(); }

    // Whether it was ever set, even if the object is gone by now.
    bool WasSet() const { return generation != 0; }
    std::int64_t Id() const { return (std::int64_t(generation) << 32) | slot; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Id() == b.Id(); }
    friend bool operator==(const Ref& a, const T* b) { return b ? a.Id() == Ref(b).Id() : !a; }
    friend bool operator==(const Ref& a, T* b) { return b ? a.Id() == Ref(b).Id() : !a; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    // By age: containers keyed by Ref are walked alike on every run, also when the window has made objects of its own.
    friend std::strong_ordering operator<=>(const Ref& a, const Ref& b) { return a.Id() <=> b.Id(); }

private:
    template <class U>
    friend class Ref;

    static const Object* AsObject(const T* object) {
        if constexpr (std::is_convertible_v<const T*, const Object*>) {
            return object;
        } else {
            return dynamic_cast<const Object*>(object);
        }
    }
    const Slots::Entry& Entry() const { return Slots::entries[slot]; }

    std::uint32_t slot = 0;
    std::uint32_t generation = 0;
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
    std::size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<std::int64_t>()(ref.Id()); }
};
