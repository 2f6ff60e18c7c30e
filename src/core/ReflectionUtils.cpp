/*
 * Answers questions about classes and enumerations from the engine's register: lookups by name,
 * class chains, new records and the matching of types to the carriers bound to them. Lookups that
 * find nothing return null or an empty result, while making an instance of an unsuitable class
 * throws.
 */
#include "core/ReflectionUtils.h"

#include <algorithm>
#include "engine/system/Log.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;

const std::vector<const ClassInfo*>& ReflectionUtils::GetClassHierarchy(const ClassInfo* type) {
    // Returned by reference, so the empty list has to outlive the call.
    static const std::vector<const ClassInfo*> nothing;
    return type ? type->Chain() : nothing;
}

const Engine::EnumInfo* ReflectionUtils::GetEnumType(const std::string& enumName) {
    const Engine::EnumInfo* found = Engine::Register::FindEnum(enumName);
    // Only a hit whose full name is the one asked for counts.
    return found && found->name == enumName ? found : nullptr;
}

std::optional<std::int64_t> ReflectionUtils::GetDefaultEnumValue(const std::string& enumName) {
    const Engine::EnumInfo* type = GetEnumType(enumName);
    return type ? std::optional(type->FirstValue()) : std::nullopt;
}

std::vector<std::string> ReflectionUtils::GetAllEnumTypeNames(const std::string& nspace) {
    std::vector<std::string> names;
    for (const Engine::EnumInfo* type : Engine::Register::Enums()) {
        // Only enumerations directly in the namespace match: for "A", "A.Color" is listed and
        // "A.B.Color" isn't.
        if (type->name == nspace + "." + type->shortName) names.push_back(type->name);
    }
    return names;
}

std::shared_ptr<Engine::Record> ReflectionUtils::CreateInstance(const ClassInfo& type) {
    if (!type.create || type.isObject) throw std::invalid_argument("no " + type.name + " can be made");
    return std::shared_ptr<Engine::Record>(static_cast<Engine::Record*>(type.create()));
}

std::vector<const ClassInfo*> ReflectionUtils::GetCarriers(const std::vector<TypeBinding>& bindings) {
    std::vector<const ClassInfo*> types = Engine::Register::Classes();
    // Works on a copy of the register's list. With no bindings none_of is true for each class, so
    // the result is empty.
    std::erase_if(types, [&](const ClassInfo* type) {
        return std::none_of(bindings.begin(), bindings.end(),
                            [type](const TypeBinding& binding) { return type->IsA(*binding.carrier()); });
    });
    return types;
}

const ClassInfo* ReflectionUtils::FindBound(const std::vector<TypeBinding>& bindings, const ClassInfo* type) {
    // The class chain is the outer loop, so its order decides first, and the order of the bindings
    // only matters between those for the same class.
    for (const ClassInfo* one : GetClassHierarchy(type)) {
        for (const TypeBinding& binding : bindings) {
            if (binding.RelatedType() == one) return binding.carrier();
        }
    }
    return nullptr;
}

void ReflectionUtils::ComplainWrongInstance(const ClassInfo& found, const ClassInfo* expected) {
    // The expected class is read only if the found one can be created, and must not be null then.
    Engine::Log::Error(found.create ? "[ReflectionUtils] The object found isn't " + expected->name + " type"
                                    : "[ReflectionUtils] Wrong construction of " + found.name + " type.");
}

}  // namespace Gemvale::Serialization
