#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/register/Register.h"

namespace Gemvale::Serialization {

// Says that one class serves another: the records of level files stand for the components that they fill.
struct TypeBinding {
    const Engine::ClassInfo* (*carrier)();
    const Engine::ClassInfo* (*related)();
};

// Each kind of binding is named by an empty struct of its own.
struct CustomSerializerAttribute {};  // from a record of level files to its component

// Questions about classes and enumerations that are known by name only.
namespace ReflectionUtils {

// The class itself first, then its bases.
const std::vector<const Engine::ClassInfo*>& GetClassHierarchy(const Engine::ClassInfo* type);
// By its full name ("Gemvale.Core.Types.TileType").
const Engine::EnumInfo* GetEnumType(const std::string& enumName);
// The smallest value, negative ones last.
std::optional<std::int64_t> GetDefaultEnumValue(const std::string& enumName);

template <class Attribute>
std::vector<TypeBinding>& Bindings() {
    static std::vector<TypeBinding> bindings;
    return bindings;
}

const Engine::ClassInfo* FindBound(const std::vector<TypeBinding>& bindings, const Engine::ClassInfo* type);
void ComplainWrongInstance(const Engine::ClassInfo& found, const Engine::ClassInfo* expected);

// The class that is bound to this one, or to its nearest base that has any.
template <class Attribute>
const Engine::ClassInfo* FindCustomAttributeWithType(const Engine::ClassInfo* type) {
    return FindBound(Bindings<Attribute>(), type);
}

// A new object of that class. None when there is no such class, or when it is no R.
template <class Attribute, class R>
std::shared_ptr<R> CreateCustomAttributeWithType(const Engine::ClassInfo* type) {
    const Engine::ClassInfo* found = FindCustomAttributeWithType<Attribute>(type);
    if (!found) return nullptr;
    if (!found->create || !found->IsA(Engine::ClassOf<R>())) {
        ComplainWrongInstance(*found, Engine::ClassSlot<R>::info);
        return nullptr;
    }
    return std::shared_ptr<R>(static_cast<R*>(static_cast<Engine::Record*>(found->create())));
}

struct AddBinding {
    AddBinding(std::vector<TypeBinding>& bindings, TypeBinding binding) { bindings.push_back(binding); }
};

}  // namespace ReflectionUtils
}  // namespace Gemvale::Serialization

// In the .cpp of CARRIER, behind its registration.
#define BIND_TYPE(ATTRIBUTE, CARRIER, RELATED)                                                                    \
    [[maybe_unused]] static const ::Gemvale::Serialization::ReflectionUtils::AddBinding ENGINE_JOIN(typeBinding,  \
                                                                                                    __COUNTER__)( \
        ::Gemvale::Serialization::ReflectionUtils::Bindings<ATTRIBUTE>(),                                         \
        {[] { return ::Engine::ClassSlot<CARRIER>::info; }, [] { return ::Engine::ClassSlot<RELATED>::info; }});
