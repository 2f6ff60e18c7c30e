#include "core/ReflectionUtils.h"

#include "engine/system/Log.h"

namespace Gemvale::Serialization {

using Engine::ClassInfo;

const std::vector<const ClassInfo*>& ReflectionUtils::GetClassHierarchy(const ClassInfo* type) {
    static const std::vector<const ClassInfo*> nothing;
    return type ? type->Chain() : nothing;
}

const Engine::EnumInfo* ReflectionUtils::GetEnumType(const std::string& enumName) {
    const Engine::EnumInfo* found = Engine::Register::FindEnum(enumName);
    return found && found->name == enumName ? found : nullptr;
}

std::optional<std::int64_t> ReflectionUtils::GetDefaultEnumValue(const std::string& enumName) {
    const Engine::EnumInfo* type = GetEnumType(enumName);
    return type ? std::optional(type->FirstValue()) : std::nullopt;
}

const ClassInfo* ReflectionUtils::FindBound(const std::vector<TypeBinding>& bindings, const ClassInfo* type) {
    for (const ClassInfo* one : GetClassHierarchy(type)) {
        for (const TypeBinding& binding : bindings) {
            if (binding.related() == one) return binding.carrier();
        }
    }
    return nullptr;
}

void ReflectionUtils::ComplainWrongInstance(const ClassInfo& found, const ClassInfo* expected) {
    Engine::Log::Error(found.create ? "[ReflectionUtils] The object found isn't " + expected->name + " type"
                                    : "[ReflectionUtils] Wrong construction of " + found.name + " type.");
}

}  // namespace Gemvale::Serialization
