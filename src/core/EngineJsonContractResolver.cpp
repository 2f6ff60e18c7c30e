/*
 * Turns objects and records into JSON and applies JSON to existing ones, guided by their
 * registered members. IsAllowedMember is the common gate for both directions. Write walks the
 * members and calls WriteValue, which comes back to Write for nested records and hands references
 * to the converters along with this resolver. Populate works in two passes: plain values through
 * the engine, then scene objects and components, which are changed in place. beingWritten is
 * shared by all nested writes and stops cycles, so one resolver must not write on two threads at
 * once.
 */
#include "core/EngineJsonContractResolver.h"

#include <nlohmann/json.hpp>

#include "core/JsonConverters.h"
#include "core/ReflectionUtils.h"
#include "engine/objects/Object.h"
#include "engine/register/JsonText.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;
using Engine::Json;
using Engine::Kind;
using Engine::TypeInfo;

namespace {

std::string_view NamespaceOf(const ClassInfo& type) {
    const std::string_view name = type.name;
    // Cutting at '<' or '+' first keeps dots in type arguments or nested names out of the search.
    // "Gemvale.Core.BoardElement.Match3BoardPiece+LinkType" gives "Gemvale.Core.BoardElement"; a
    // name without a dot gives an empty view.
    const std::size_t end = name.substr(0, name.find_first_of("<+")).rfind('.');
    return end == std::string_view::npos ? std::string_view() : name.substr(0, end);
}

// The type itself, or what a list or an optional holds of it.
const TypeInfo& Inner(const TypeInfo& type) {
    return type.kind == Kind::List || type.kind == Kind::Optional ? Inner(type.element()) : type;
}

const ClassInfo* ClassOfType(const TypeInfo& type) {
    // Null means that the type has no class of its own, which IsAllowedMember takes as nothing
    // more to check.
    return type.record ? type.record() : nullptr;
}

// Whoever walks a list expects something at each place.
void DropNullItems(Json& json) {
    if (!json.is_structured()) return;
    // Only arrays lose their nulls; a null under an object's key stays. [1, null, [null, 2]]
    // becomes [1, [2]].
    if (json.is_array()) std::erase_if(json.get_ref<Json::array_t&>(), [](const Json& one) { return one.is_null(); });
    for (Json& one : json) DropNullItems(one);
}

}  // namespace

bool EngineJsonContractResolver::IsEngineClass(const ClassInfo& type) {
    // The namespace must match exactly and the bases are not asked, so a class derived from an
    // engine class does not count as one.
    return NamespaceOf(type) == "Engine";
}

bool EngineJsonContractResolver::IsIgnoredNamespaceInHierarchy(const ClassInfo* type) const {
    for (const ClassInfo* one : ReflectionUtils::GetClassHierarchy(type)) {
        // The common root of records says nothing about them.
        if (one != type && !one->isObject) continue;
        const std::string_view name = NamespaceOf(*one);
        if (name.empty()) continue;
        // This too is an exact match: listing "A.B" does not cover a class in "A.B.C".
        if (std::find(NamespacesToIgnore.begin(), NamespacesToIgnore.end(), name) != NamespacesToIgnore.end())
            return true;
    }
    return false;
}

bool EngineJsonContractResolver::IsAllowedMember(const Engine::Member& member) const {
    // What counts is the class that declares the member, so an object's own members pass while
    // those it inherits from an engine class are left out.
    if (!member.isPublic || IsEngineClass(*member.declaring)) return false;
    const auto& declaring = DeclaringTypesToIgnore;
    if (std::find(declaring.begin(), declaring.end(), member.declaring) != declaring.end()) return false;
    if (EngineTypeJsonConverter::Handles(GetMemberType(member))) return false;
    // Lists and optionals are judged by what they hold, so a list of an ignored class is left out
    // just like a single one.
    const ClassInfo* memberClass = ClassOfType(Inner(GetMemberType(member)));
    if (!memberClass) return true;
    if (IsIgnoredNamespaceInHierarchy(memberClass)) return false;
    return std::none_of(TypesToIgnore.begin(), TypesToIgnore.end(),
                        [&](const ClassInfo* ignored) { return memberClass->IsA(*ignored); });
}

Json EngineJsonContractResolver::Write(const void* self, const ClassInfo& type) const {
    const auto* object = type.isObject ? static_cast<const Engine::Object*>(self) : nullptr;
    // Only objects still being written are refused. If A leads to B and B back to A, the inner A
    // yields null and B's member is left out; an object met twice side by side is written twice.
    if (object && std::find(beingWritten.begin(), beingWritten.end(), object) != beingWritten.end()) return {};
    // Records push a null here, which keeps the push and the pop below paired for both kinds.
    beingWritten.push_back(object);
    Json json = Json::object();
    for (const Engine::Member* member : type.AllMembers()) {
        if (!IsAllowedMember(*member)) continue;
        const TypeInfo& memberType = member->type();
        // The member's type is known only at run time, so its own functions create and destroy the
        // holder for the value.
        const std::unique_ptr<void, void (*)(void*)> value(memberType.create(), memberType.destroy);
        member->Get(self, value.get());
        Json written = WriteValue(value.get(), memberType);
        // Null pointers, empty optionals and objects cut from a cycle leave no key at all.
        if (!written.is_null()) json[std::string(member->name)] = std::move(written);
    }
    beingWritten.pop_back();
    return json;
}

Json EngineJsonContractResolver::WriteValue(void* value, const TypeInfo& type) const {
    switch (type.kind) {
        case Kind::Enum:
            // Leaving the switch leads to the engine's plain form of the value, as for the kinds
            // not listed.
            if (!EnumsWithType) break;
            return EnumJsonConverter::Write(value, *type.enumeration());
        case Kind::Reference:
            return SceneObjectJsonConverter::Write(type.getReference(value), *this);
        case Kind::Record:
            return Write(value, *type.record());
        case Kind::Pointer: {
            const auto* record = static_cast<const Engine::Record*>(type.getPointer(value));
            // The class is looked up from the record itself, not from the pointer's declared type.
            // The result is dereferenced, so the class must be registered.
            return record ? Write(record, *Engine::Register::Find(typeid(*record))) : Json();
        }
        case Kind::Optional:
            return type.count(value) ? WriteValue(type.at(value, 0), type.element()) : Json();
        case Kind::List: {
            // Lists of scene objects and of components have to be caught before the general loop,
            // which would write them item by item.
            if (SceneObjectCollectionJsonConverter::Handles(type))
                return SceneObjectCollectionJsonConverter::Write(value, type, *this);
            if (ComponentCollectionJsonConverter::Handles(type))
                return ComponentCollectionJsonConverter::Write(value, type, *this);
            Json list = Json::array();
            for (std::size_t i = 0; i < type.count(value); i++)
                list.push_back(WriteValue(type.at(value, i), type.element()));
            return list;
        }
        default:
            break;
    }
    return Engine::ValueToJson(value, type);
}

void EngineJsonContractResolver::Populate(void* self, const ClassInfo& type, const Json& json) const {
    Engine::ReadOptions options;
    options.filter = [this](const Engine::Member& member) {
        // References are held back from the engine's pass because the loop below changes the
        // objects they point to.
        return IsAllowedMember(member) && Inner(member.type()).kind != Kind::Reference;
    };
    options.knownEnums = true;
    options.largestNumber = LargestNumber;
    Json plain = EnumsWithType ? EnumJsonConverter::Read(json) : json;
    DropNullItems(plain);
    // This runs before any scene object is touched, so if it throws, those are still unchanged.
    Engine::Populate(self, type, plain, options);
    // The loop reads the original JSON, not the plain copy, so nulls in lists of objects keep
    // their places. Names without a matching member are passed over.
    for (const auto& [name, value] : json.items()) {
        const Engine::Member* member = type.FindMember(name);
        if (member && Inner(member->type()).kind == Kind::Reference && IsAllowedMember(*member))
            PopulateObjects(self, *member, value);
    }
}

void EngineJsonContractResolver::PopulateObjects(void* self, const Engine::Member& member, const Json& json) const {
    const TypeInfo& type = member.type();
    const std::unique_ptr<void, void (*)(void*)> value(type.create(), type.destroy);
    // The holder receives the references, and the converters work on the objects behind them.
    // Nothing is set back, so the member goes on naming the same objects.
    member.Get(self, value.get());
    if (SceneObjectJsonConverter::Handles(type)) {
        SceneObjectJsonConverter::Read(type.getReference(value.get()), json, *this);
    } else if (SceneObjectCollectionJsonConverter::Handles(type)) {
        SceneObjectCollectionJsonConverter::Read(value.get(), type, json, *this);
    } else if (ComponentCollectionJsonConverter::Handles(type)) {
        ComponentCollectionJsonConverter::Read(value.get(), type, json, *this);
    }
}

}  // namespace Gemvale::Serialization
