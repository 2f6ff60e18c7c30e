/*
 * Translates enumerations, scene objects and lists of objects to JSON and back for the resolver.
 * The Handles tests sort types by kind, and the engine's test asks the others first, so a type is
 * claimed by one side only. A scene object becomes a map of its components, and each component's
 * members go through the resolver again, which may lead back here. The lists share one pair of
 * loops that take the function for a single item as a parameter. Keys and list places are the only
 * link between JSON and living objects, so reading relies on an unchanged order.
 */
#include "core/JsonConverters.h"

#include <nlohmann/json.hpp>

#include "engine/objects/Component.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Serialization {

using Engine::Json;
using Engine::Kind;
using Engine::Object;
using Engine::TypeInfo;
using Resolver = EngineJsonContractResolver;

namespace {

template <class T>
bool RefersTo(const TypeInfo& type) {
    // The record getter may be absent and may also yield null, so both are tested before IsA.
    return type.kind == Kind::Reference && type.record() && type.record()->IsA(Engine::ClassOf<T>());
}

template <class T>
T* Living(Object* object) {
    return Engine::Ref<T>(dynamic_cast<T*>(object));
}

// The place tells two components of one class apart: the class "Game.Spin" at places 1 and 2 gives
// "$1$Game.Spin" and "$2$Game.Spin".
std::string KeyOf(int index, const Engine::Component& component) {
    return "$" + std::to_string(index) + "$" + component.Class().name;
}

Json WriteComponent(Object* object, const Resolver& resolver) {
    // Null stands for what isn't written: something that is no component, or a component of the
    // engine's own class.
    if (!Living<Engine::Component>(object) || Resolver::IsEngineClass(object->Class())) return {};
    return resolver.Write(object, object->Class());
}

bool ReadComponent(Object* object, const Json& json, const Resolver& resolver) {
    if (Living<Engine::Component>(object) && json.is_object()) resolver.Populate(object, object->Class(), json);
    // True even if nothing was filled in, so that ReadEach goes on to the next component of a
    // list.
    return true;
}

Json WriteEach(void* list, const TypeInfo& type, const Resolver& resolver, Json (*write)(Object*, const Resolver&)) {
    // Starts as null and turns into an array with the first push_back, so an empty list is written
    // as null, which ReadEach then ignores.
    Json items;
    for (std::size_t i = 0; i < type.count(list); i++)
        items.push_back(write(type.element().getReference(type.at(list, i)), resolver));
    return items;
}

void ReadEach(void* list, const TypeInfo& type, const Json& json, const Resolver& resolver,
              bool (*read)(Object*, const Json&, const Resolver&)) {
    // Items are matched by place alone. With another length, place i might mean another object, so
    // the whole list is left untouched.
    if (!json.is_array() || json.size() != type.count(list)) return;
    for (std::size_t i = 0; i < json.size(); i++) {
        // A false ends the loop and leaves the remaining items as they are; the items already read
        // keep their new values.
        if (!read(type.element().getReference(type.at(list, i)), json[i], resolver)) return;
    }
}

}  // namespace

Json EnumJsonConverter::Write(const void* value, const Engine::EnumInfo& type) {
    return {{ENUM_TYPE_TAG, type.name}, {ENUM_VALUE_TAG, type.Read(value)}};
}

// Recurses through maps and lists on a copy: [{"$enumType": "E", "value": 3}] becomes [3]. A
// tagged map without a "value" becomes null.
Json EnumJsonConverter::Read(const Json& json) {
    if (json.is_object() && json.contains(ENUM_TYPE_TAG)) return json.value(ENUM_VALUE_TAG, Json());
    Json plain = json;
    if (json.is_structured()) {
        for (Json& one : plain) one = Read(one);
    }
    return plain;
}

// Lists of scene objects and of components have converters of their own and must be ruled out
// first, or the test for lists of references below would claim them as well.
bool EngineTypeJsonConverter::Handles(const TypeInfo& type) {
    if (SceneObjectJsonConverter::Handles(type) || SceneObjectCollectionJsonConverter::Handles(type) ||
        ComponentCollectionJsonConverter::Handles(type)) {
        return false;
    }
    if (type.kind == Kind::List || type.kind == Kind::Optional)
        return type.element().kind == Kind::Reference || Handles(type.element());
    if (type.kind == Kind::Reference || type.kind == Kind::Custom) return true;
    // What remains is judged by its record; a type without one, such as a plain number, isn't
    // handled here.
    return type.record && type.record() && Resolver::IsEngineClass(*type.record());
}

bool SceneObjectJsonConverter::Handles(const TypeInfo& type) {
    return RefersTo<Engine::SceneObject>(type);
}

Json SceneObjectJsonConverter::Write(Object* object, const Resolver& resolver) {
    const auto* host = Living<Engine::SceneObject>(object);
    if (!host || host->Components().empty()) return {};
    Json json = Json::object();
    int index = 0;
    for (Engine::Component* component : host->Components()) {
        Json written = WriteComponent(component, resolver);
        if (written.is_object()) json[KeyOf(index, *component)] = std::move(written);
        // Counts the components that weren't written too, since Read counts all of them. With an
        // engine component at place 0 and a game component at place 1, the only key starts with
        // "$1$".
        index++;
    }
    return json;
}

bool SceneObjectJsonConverter::Read(Object* object, const Json& json, const Resolver& resolver) {
    const auto* host = Living<Engine::SceneObject>(object);
    // False makes ReadEach stop at this object, unlike a component that can't be filled.
    if (!host || host->Components().empty() || !json.is_object()) return false;
    int index = 0;
    for (Engine::Component* component : host->Components()) {
        // If another class now sits at this place, the key isn't found and the component keeps its
        // values.
        const auto found = json.find(KeyOf(index++, *component));
        if (found != json.end()) ReadComponent(component, *found, resolver);
    }
    return true;
}

bool SceneObjectCollectionJsonConverter::Handles(const TypeInfo& type) {
    return type.kind == Kind::List && RefersTo<Engine::SceneObject>(type.element());
}

Json SceneObjectCollectionJsonConverter::Write(void* list, const TypeInfo& type, const Resolver& resolver) {
    return WriteEach(list, type, resolver, SceneObjectJsonConverter::Write);
}

void SceneObjectCollectionJsonConverter::Read(void* list, const TypeInfo& type, const Json& json,
                                              const Resolver& resolver) {
    ReadEach(list, type, json, resolver, SceneObjectJsonConverter::Read);
}

bool ComponentCollectionJsonConverter::Handles(const TypeInfo& type) {
    return type.kind == Kind::List && RefersTo<Engine::Component>(type.element());
}

Json ComponentCollectionJsonConverter::Write(void* list, const TypeInfo& type, const Resolver& resolver) {
    return WriteEach(list, type, resolver, WriteComponent);
}

void ComponentCollectionJsonConverter::Read(void* list, const TypeInfo& type, const Json& json,
                                            const Resolver& resolver) {
    ReadEach(list, type, json, resolver, ReadComponent);
}

}  // namespace Gemvale::Serialization
