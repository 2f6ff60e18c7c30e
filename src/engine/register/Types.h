/*
 * Describes C++ types as tables of plain functions, so that code which knows a value just by its
 * address can make, copy, walk and fill it. TypeOf picks the TypeMaker that fits the type, builds
 * its table at the first call and hands out the same one from then on. Tables name one another by
 * function, so they are linked when somebody asks and not while they are being built. Classes and
 * enumerations are looked up in their slots in the same late way, so a slot must be filled before
 * the record or enumeration function of its type is called.
 */
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Math.h"
#include "engine/objects/Object.h"

namespace Engine {

using Json = nlohmann::ordered_json;

class ClassInfo;
struct EnumInfo;
struct TypeInfo;

// A type is always named by a function that returns it, since a record may hold a list of itself.
using TypeGetter = const TypeInfo& (*)();

enum class Kind {
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    Text,
    Enum,
    Custom,
    Record,
    List,
    Map,
    Optional,
    Reference,
    Pointer
};

// What the register knows of a member's type. Tables of captureless functions only: all reading, writing and copying
// of values is done in Json.cpp and Copier.cpp.
struct TypeInfo {
    Kind kind;
    std::size_t size;
    // The object is value-initialised on the heap, so a number starts at zero. It has to go back
    // through destroy of the same table, which casts the address to the same type before deleting.
    void* (*create)();
    void (*destroy)(void*);
    // This assigns and does not construct: "to" must already be a living value of the type, not
    // raw memory.
    void (*copy)(void* to, const void* from);

    // List, map, optional and pointer.
    TypeGetter element = nullptr;
    TypeGetter key = nullptr;
    // The bound for at and keyAt, which don't check their index. An optional counts as a list of
    // none or one.
    std::size_t (*count)(const void*) = nullptr;
    void (*clear)(void*) = nullptr;
    // Returns the place of the new element, already default-made, for the caller to fill. Lists
    // and optionals ignore the key. Use the address before the next append, since a growing vector
    // moves its elements.
    void* (*append)(void* container, const void* key) = nullptr;
    void* (*at)(void* container, std::size_t index) = nullptr;
    const void* (*keyAt)(const void* container, std::size_t index) = nullptr;

    const ClassInfo* (*record)() = nullptr;  // record, pointer's and reference's declared class
    const EnumInfo* (*enumeration)() = nullptr;
    Object* (*getReference)(const void*) = nullptr;  // the object while readable
    void (*setReference)(void*, Object*) = nullptr;
    void* (*getPointer)(const void*) = nullptr;  // the record it points to
    // Takes over the record. The untyped address must have been a Record* before it lost its type,
    // just as getPointer returns it.
    void (*setPointer)(void*, void* record) = nullptr;
    void (*read)(void*, const Json&) = nullptr;  // custom kinds; throws std::exception on a wrong value
    void (*write)(const void*, Json&) = nullptr;
};

// Root of records that are told apart by a "$type" when they are read.
struct Record {
    // A shared pointer to a base class may be handed an object of a derived one as a plain
    // pointer, so deleting it has to find the right destructor at run time.
    virtual ~Record() = default;
};

// A map that keeps the order in which its entries were written.
template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;

    // Adds a default value at the end when the key is new, so a repeated key keeps its first
    // position. The reference holds until an entry is added or removed, as the entries lie in a
    // vector. The search is linear.
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        return entries.emplace_back(key, V{}).second;
    }
    V* Find(const K& key) {
        for (Entry& entry : entries) {
            if (entry.first == key) return &entry.second;
        }
        return nullptr;
    }
    // Find changes nothing, so casting the const away just shares the search; the result is const
    // again.
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Has(const K& key) const { return Find(key) != nullptr; }
    bool Remove(const K& key) {
        return std::erase_if(entries, [&](const Entry& entry) { return entry.first == key; }) > 0;
    }
    void Clear() { entries.clear(); }
    std::size_t Size() const { return entries.size(); }
    bool Empty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    // Compares entry by entry in order: two maps with the same entries written in a different
    // order are unequal.
    friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

private:
    std::vector<Entry> entries;
};

// Where a registered class or enumeration leaves its table; filled by REGISTER_CLASS and REGISTER_ENUM.
template <class T>
struct ClassSlot {
    // One variable for each T across the whole program, null until the class is registered.
    static inline const ClassInfo* info = nullptr;
};
template <class T>
struct EnumSlot {
    static inline const EnumInfo* info = nullptr;
};

void ComplainUnregistered(const char* name);

// Declared ahead of its definition because the makers below store its address for their element
// and key types.
template <class T>
const TypeInfo& TypeOf();

namespace Detail {

// Fills the first five fields of TypeInfo by position, so their order there must stay as it is;
// the others keep their null. T needs a default constructor and copy assignment.
template <class T>
constexpr TypeInfo Basic(Kind kind) {
    return {kind, sizeof(T), []() -> void* { return new T(); }, [](void* value) { delete static_cast<T*>(value); },
            [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
}

template <class T>
struct TypeMaker;

// Looks into the slot at each call and not when the table is made, so a class may be registered
// after a table that mentions it was built.
template <class T>
const ClassInfo* RecordOf() {
    if (!ClassSlot<T>::info) ComplainUnregistered(typeid(T).name());
    return ClassSlot<T>::info;
}

template <class T>
TypeInfo Simple(Kind kind) {
    return Basic<T>(kind);
}

// Types with a form of their own in files: their reader and writer stand in Json.cpp.
template <class T>
void ReadCustom(void* value, const Json& json);
template <class T>
void WriteCustom(const void* value, Json& json);

// The fallback for types without a specialisation: an enumeration, or else a record. A type that
// is neither supported nor registered therefore compiles, and is complained about when its class
// is asked for.
template <class T>
struct TypeMaker {
    static TypeInfo Make() {
        if constexpr (std::is_enum_v<T>) {
            TypeInfo type = Basic<T>(Kind::Enum);
            type.enumeration = [] {
                if (!EnumSlot<T>::info) ComplainUnregistered(typeid(T).name());
                return EnumSlot<T>::info;
            };
            return type;
        } else {
            TypeInfo type = Basic<T>(Kind::Record);
            type.record = &RecordOf<T>;
            return type;
        }
    }
};

#define ENGINE_SIMPLE_TYPE(T, KIND)      \
    template <>                          \
    struct TypeMaker<T> {                \
        static TypeInfo Make() {         \
            return Basic<T>(Kind::KIND); \
        }                                \
    };
ENGINE_SIMPLE_TYPE(bool, Bool)
ENGINE_SIMPLE_TYPE(int, Int32)
ENGINE_SIMPLE_TYPE(std::int64_t, Int64)
ENGINE_SIMPLE_TYPE(float, Float)
ENGINE_SIMPLE_TYPE(double, Double)
ENGINE_SIMPLE_TYPE(std::string, Text)
#undef ENGINE_SIMPLE_TYPE

template <class T>
struct CustomMaker {
    // The specialisations below inherit this, so each needs nothing but a ReadCustom and a
    // WriteCustom for its type.
    static TypeInfo Make() {
        TypeInfo type = Basic<T>(Kind::Custom);
        type.read = &ReadCustom<T>;
        type.write = &WriteCustom<T>;
        return type;
    }
};
template <>
struct TypeMaker<Vector2> : CustomMaker<Vector2> {};
template <>
struct TypeMaker<Vector3> : CustomMaker<Vector3> {};
template <>
struct TypeMaker<Quaternion> : CustomMaker<Quaternion> {};
template <>
struct TypeMaker<Colour> : CustomMaker<Colour> {};
template <>
struct TypeMaker<Area> : CustomMaker<Area> {};
template <>
struct TypeMaker<Json> : CustomMaker<Json> {};

template <class T>
struct TypeMaker<std::vector<T>> {
    // A std::vector<bool> packs its values into bits, so there would be no element address for
    // append and at to return.
    static_assert(!std::is_same_v<T, bool>, "use std::vector<char>");
    using List = std::vector<T>;
    static TypeInfo Make() {
        TypeInfo type = Basic<List>(Kind::List);
        type.element = &TypeOf<T>;
        type.count = [](const void* list) { return static_cast<const List*>(list)->size(); };
        type.clear = [](void* list) { static_cast<List*>(list)->clear(); };
        type.append = [](void* list, const void*) -> void* { return &static_cast<List*>(list)->emplace_back(); };
        type.at = [](void* list, std::size_t i) -> void* { return &(*static_cast<List*>(list))[i]; };
        return type;
    }
};

template <class K, class V>
struct TypeMaker<OrderedMap<K, V>> {
    using Map = OrderedMap<K, V>;
    static TypeInfo Make() {
        TypeInfo type = Basic<Map>(Kind::Map);
        type.key = &TypeOf<K>;
        type.element = &TypeOf<V>;
        type.count = [](const void* map) { return static_cast<const Map*>(map)->Size(); };
        type.clear = [](void* map) { static_cast<Map*>(map)->Clear(); };
        // A key that is there already gives back its present value instead of a second entry. The
        // key must point to a K.
        type.append = [](void* map, const void* key) -> void* {
            return &(*static_cast<Map*>(map))[*static_cast<const K*>(key)];
        };
        type.at = [](void* map, std::size_t i) -> void* { return &(static_cast<Map*>(map)->begin() + i)->second; };
        type.keyAt = [](const void* map, std::size_t i) -> const void* {
            return &(static_cast<const Map*>(map)->begin() + i)->first;
        };
        return type;
    }
};

template <class K, class V>
struct TypeMaker<std::map<K, V>> {
    using Map = std::map<K, V>;
    static TypeInfo Make() {
        TypeInfo type = Basic<Map>(Kind::Map);
        type.key = &TypeOf<K>;
        type.element = &TypeOf<V>;
        type.count = [](const void* map) { return static_cast<const Map*>(map)->size(); };
        type.clear = [](void* map) { static_cast<Map*>(map)->clear(); };
        type.append = [](void* map, const void* key) -> void* {
            return &(*static_cast<Map*>(map))[*static_cast<const K*>(key)];
        };
        // The iterator has to walk from the beginning, so index i costs i steps: visiting four
        // entries by index takes 0 + 1 + 2 + 3 = 6. The order is that of the keys, not that of
        // writing.
        type.at = [](void* map, std::size_t i) -> void* {
            return &std::next(static_cast<Map*>(map)->begin(), i)->second;
        };
        type.keyAt = [](const void* map, std::size_t i) -> const void* {
            return &std::next(static_cast<const Map*>(map)->begin(), i)->first;
        };
        return type;
    }
};

template <class T>
struct TypeMaker<std::optional<T>> {
    using Optional = std::optional<T>;
    static TypeInfo Make() {
        TypeInfo type = Basic<Optional>(Kind::Optional);
        type.element = &TypeOf<T>;
        type.count = [](const void* value) { return std::size_t(static_cast<const Optional*>(value)->has_value()); };
        type.clear = [](void* value) { static_cast<Optional*>(value)->reset(); };
        // Makes a fresh value, destroying one that was there.
        type.append = [](void* value, const void*) -> void* { return &static_cast<Optional*>(value)->emplace(); };
        // The index is ignored, and the optional must hold a value: ask count first.
        type.at = [](void* value, std::size_t) -> void* { return &**static_cast<Optional*>(value); };
        return type;
    }
};

template <class T>
struct TypeMaker<Ref<T>> {
    static TypeInfo Make() {
        TypeInfo type = Basic<Ref<T>>(Kind::Reference);
        type.record = &RecordOf<T>;
        type.getReference = [](const void* ref) -> Object* {
            return const_cast<Object*>(static_cast<const Object*>(static_cast<const Ref<T>*>(ref)->Readable()));
        };
        // The downcast is unchecked, so the caller must know that the object is of the class that
        // record names, or derived from it.
        type.setReference = [](void* ref, Object* object) { *static_cast<Ref<T>*>(ref) = static_cast<T*>(object); };
        return type;
    }
};

// A record of a class that the file names with "$type"; T derives from Record.
template <class T>
struct TypeMaker<std::shared_ptr<T>> {
    static TypeInfo Make() {
        TypeInfo type = Basic<std::shared_ptr<T>>(Kind::Pointer);
        type.record = &RecordOf<T>;
        type.getPointer = [](const void* pointer) -> void* {
            // The way through Record* matters: with several base classes its address may differ
            // from that of T, and setPointer casts back from Record*. An empty pointer stays null.
            return static_cast<Record*>(static_cast<const std::shared_ptr<T>*>(pointer)->get());
        };
        type.setPointer = [](void* pointer, void* record) {
            // The former record is released. The new one must not belong to another shared
            // pointer, because this one starts a count of its own.
            static_cast<std::shared_ptr<T>*>(pointer)->reset(static_cast<T*>(static_cast<Record*>(record)));
        };
        return type;
    }
};

}  // namespace Detail

template <class T>
const TypeInfo& TypeOf() {
    // Built once, even when several threads ask at the same time. A record with a list of itself
    // doesn't recurse here, since Make stores the address of TypeOf<T> without calling it.
    static const TypeInfo type = Detail::TypeMaker<T>::Make();
    return type;
}

}  // namespace Engine
