#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <stdexcept>
#include "engine/register/Register.h"

namespace Gemvale::Serialization {

// Says that one class serves another: the records of level files stand for the components that they fill.
struct TypeBinding {
    const Engine::ClassInfo* (*carrier)();
    const Engine::ClassInfo* (*RelatedType)();
};

// Each kind of binding is named by an empty struct of its own.
struct TypeAttribute {};              // a base for kinds that tie any class to a component
struct CustomSerializerAttribute {};  // from a record of level files to its component

// The register makes every record without arguments. One that can be made with some says so by this base, once for each
// list of them.
template <class... Params>
class ConstructibleWith {
public:
    virtual void Construct(Params... params) = 0;

protected:
    ~ConstructibleWith() = default;
};

// Questions about classes and enumerations that are known by name only.
namespace ReflectionUtils {

// The class itself first, then its bases.
const std::vector<const Engine::ClassInfo*>& GetClassHierarchy(const Engine::ClassInfo* type);
// By its full name ("Gemvale.Core.Types.TileType").
const Engine::EnumInfo* GetEnumType(const std::string& enumName);
// The smallest value, negative ones last.
std::optional<std::int64_t> GetDefaultEnumValue(const std::string& enumName);
std::vector<std::string> GetAllEnumTypeNames(const std::string& nspace);

// The member of T that has the same name. Throws a std::invalid_argument when there is none.
template <class T, class From>
T ConvertEnum(From value) {
    const std::string name = Engine::NameOf(value);
    if (const auto converted = Engine::ParseEnum<T>(name)) return *converted;
    throw std::invalid_argument(Engine::EnumSlot<T>::info->name + " has no " + name);
}

// Of a public member that its class describes. Throws a std::invalid_argument for any other.
template <class T, class Value>
std::string GetMemberName(Value T::*accessor) {
    if (!accessor) throw std::invalid_argument("The expression cannot be null.");
    namespace describe = boost::describe;
    std::string name;
    boost::mp11::mp_for_each<describe::describe_members<T, describe::mod_public | describe::mod_any_member>>(
        [&](auto member) {
            if constexpr (std::is_same_v<std::remove_const_t<decltype(member.pointer)>, Value T::*>) {
                if (member.pointer == accessor) name = member.name;
            }
        });
    if (name.empty()) throw std::invalid_argument("Invalid expression");
    return name;
}

// A new one of a class that derives from Engine::Record. Throws a std::invalid_argument for an object's class, an
// abstract one, or one that doesn't take exactly these arguments.
std::shared_ptr<Engine::Record> CreateInstance(const Engine::ClassInfo& type);
template <class... Params>
std::shared_ptr<Engine::Record> CreateInstance(const Engine::ClassInfo& type, Params... constructorParams) {
    std::shared_ptr<Engine::Record> made = CreateInstance(type);
    auto* taker = dynamic_cast<ConstructibleWith<Params...>*>(made.get());
    if (!taker) throw std::invalid_argument("no " + type.name + " can be made with these arguments");
    taker->Construct(constructorParams...);
    return made;
}

template <class Attribute>
std::vector<TypeBinding>& Bindings() {
    static std::vector<TypeBinding> bindings;
    return bindings;
}

// Those that carry a binding themselves or through a base.
std::vector<const Engine::ClassInfo*> GetCarriers(const std::vector<TypeBinding>& bindings);
template <class Attribute>
std::vector<const Engine::ClassInfo*> GetTypesUsingCustomAttribute() {
    return GetCarriers(Bindings<Attribute>());
}

const Engine::ClassInfo* FindBound(const std::vector<TypeBinding>& bindings, const Engine::ClassInfo* type);
void ComplainWrongInstance(const Engine::ClassInfo& found, const Engine::ClassInfo* expected);

// The class that is bound to this one, or to its nearest base that has any.
template <class Attribute>
const Engine::ClassInfo* FindCustomAttributeWithType(const Engine::ClassInfo* type) {
    return FindBound(Bindings<Attribute>(), type);
}

// A new object of that class. None when there is no such class, or when it is no R.
template <class Attribute, class R, class... Params>
std::shared_ptr<R> CreateCustomAttributeWithType(const Engine::ClassInfo* type, Params... constructorParams) {
    const Engine::ClassInfo* found = FindCustomAttributeWithType<Attribute>(type);
    if (!found) return nullptr;
    if (!found->create || !found->IsA(Engine::ClassOf<R>())) {
        ComplainWrongInstance(*found, Engine::ClassSlot<R>::info);
        return nullptr;
    }
    return std::static_pointer_cast<R>(CreateInstance(*found, constructorParams...));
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
