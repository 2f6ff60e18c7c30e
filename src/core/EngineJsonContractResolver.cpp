#include "core/EngineJsonContractResolver.h"

#include <nlohmann/json.hpp>

#include "core/ReflectionUtils.h"
#include "engine/register/JsonText.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;
using Engine::Json;
using Engine::Kind;
using Engine::TypeInfo;

namespace {

std::string_view NamespaceOf(const ClassInfo& type) {
    const std::string_view name = type.name;
    const std::size_t end = name.substr(0, name.find_first_of("<+")).rfind('.');
    return end == std::string_view::npos ? std::string_view() : name.substr(0, end);
}

bool IsEngineClass(const ClassInfo& type) {
    return NamespaceOf(type) == "Engine";
}

// The type itself, or what a list or an optional holds of it.
const TypeInfo& Inner(const TypeInfo& type) {
    return type.kind == Kind::List || type.kind == Kind::Optional ? Inner(type.element()) : type;
}

const ClassInfo* ClassOfType(const TypeInfo& type) {
    return type.record ? type.record() : nullptr;
}

// Enumerations may come with their type, as this class writes them.
Json WithoutEnumTypes(const Json& json) {
    if (json.is_object() && json.contains("$enumType")) return json.value("value", Json());
    Json plain = json;
    if (json.is_structured()) {
        for (Json& one : plain) one = WithoutEnumTypes(one);
    }
    return plain;
}

}  // namespace

bool EngineJsonContractResolver::IsIgnoredNamespaceInHierarchy(const ClassInfo* type) const {
    for (const ClassInfo* one : ReflectionUtils::GetClassHierarchy(type)) {
        // The common root of records says nothing about them.
        if (one != type && !one->isObject) continue;
        const std::string_view name = NamespaceOf(*one);
        if (name.empty()) continue;
        if (std::find(NamespacesToIgnore.begin(), NamespacesToIgnore.end(), name) != NamespacesToIgnore.end())
            return true;
    }
    return false;
}

bool EngineJsonContractResolver::IsAllowedMember(const Engine::Member& member) const {
    if (!member.isPublic || IsEngineClass(*member.declaring)) return false;
    const auto& declaring = DeclaringTypesToIgnore;
    if (std::find(declaring.begin(), declaring.end(), member.declaring) != declaring.end()) return false;
    const TypeInfo& type = Inner(member.type());
    if (type.kind == Kind::Reference || type.kind == Kind::Custom) return false;
    const ClassInfo* memberClass = ClassOfType(type);
    if (!memberClass) return true;
    if (IsEngineClass(*memberClass) || IsIgnoredNamespaceInHierarchy(memberClass)) return false;
    return std::none_of(TypesToIgnore.begin(), TypesToIgnore.end(),
                        [&](const ClassInfo* ignored) { return memberClass->IsA(*ignored); });
}

Json EngineJsonContractResolver::Write(const void* self, const ClassInfo& type) const {
    Json json = Json::object();
    for (const Engine::Member* member : type.AllMembers()) {
        if (!IsAllowedMember(*member)) continue;
        const TypeInfo& memberType = member->type();
        const std::unique_ptr<void, void (*)(void*)> value(memberType.create(), memberType.destroy);
        member->Get(self, value.get());
        Json written = WriteValue(value.get(), memberType);
        if (!written.is_null()) json[std::string(member->name)] = std::move(written);
    }
    return json;
}

Json EngineJsonContractResolver::WriteValue(void* value, const TypeInfo& type) const {
    switch (type.kind) {
        case Kind::Enum:
            if (!EnumsWithType) break;
            return {{"$enumType", type.enumeration()->name}, {"value", type.enumeration()->Read(value)}};
        case Kind::Record:
            return Write(value, *type.record());
        case Kind::Pointer: {
            const auto* record = static_cast<const Engine::Record*>(type.getPointer(value));
            return record ? Write(record, *Engine::Register::Find(typeid(*record))) : Json();
        }
        case Kind::Optional:
            return type.count(value) ? WriteValue(type.at(value, 0), type.element()) : Json();
        case Kind::List: {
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
    options.filter = [this](const Engine::Member& member) { return IsAllowedMember(member); };
    options.knownEnums = true;
    Engine::Populate(self, type, EnumsWithType ? WithoutEnumTypes(json) : json, options);
}

}  // namespace Gemvale::Serialization
