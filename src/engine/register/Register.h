#pragma once

#include <boost/describe/bases.hpp>
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>

#include "engine/register/Types.h"

namespace Engine {

class Component;

// A member as files, copies and the debug panel see it: a plain field, or a property made of X() and SetX(value).
struct Member {
    std::string_view name;
    TypeGetter type;
    void* (*field)(void* self) = nullptr;
    void (*getter)(void* self, const void* none, void* value) = nullptr;
    void (*setter)(void* self, const void* value, void* none) = nullptr;
    const ClassInfo* declaring = nullptr;
    bool isPublic = true;  // others are there to be copied
    bool takesAnyNumber = false;

    bool IsField() const { return field != nullptr; }
    void Get(const void* self, void* value) const;  // value: made by the type's create
    void Set(void* self, const void* value) const;
};

// A described member function with at most one argument, which content can call by name.
struct Operation {
    std::string_view name;
    TypeGetter argument = nullptr;
    TypeGetter result = nullptr;
    void (*call)(void* self, const void* argument, void* result) = nullptr;
    const ClassInfo* declaring = nullptr;
};

enum Hook : unsigned { HookStart = 1, HookFixedUpdate = 2, HookUpdate = 4, HookLateUpdate = 8 };

// One class of the register.
class ClassInfo {
public:
    std::string name;       // "Gemvale.Core.BoardElement.Match3BoardPiece"
    std::string shortName;  // "Match3BoardPiece"
    std::vector<const ClassInfo* (*)()> baseGetters;
    std::vector<Member> members;        // its own, in the order of their description
    std::vector<Operation> operations;  // its own
    void* (*create)() = nullptr;        // none when abstract
    unsigned hooks = 0;
    bool isObject = false;
    bool isEngineType = false;

    // The base class, or none.
    const ClassInfo* Base() const;
    bool IsA(const ClassInfo& other) const {
        const auto& mine = Chain();
        const std::size_t depth = other.Chain().size();
        return depth <= mine.size() && mine[mine.size() - depth] == &other;
    }
    // The class itself first, then each base.
    const std::vector<const ClassInfo*>& Chain() const {
        if (chain.empty()) FillChain();
        return chain;
    }
    // By its name in files, own members before inherited ones; older names and other case are accepted.
    const Member* FindMember(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    // All of the chain, base class first.
    const std::vector<const Member*>& AllMembers() const;
    bool IsAbstract() const { return !create; }

    Object* CreateObject() const;

    // Sorts every pass over components: creation, start, fixed, update, late. Inherited; 0 when never set.
    int OrderNumber() const;
    bool IsSingle() const { return single; }
    const std::vector<const ClassInfo* (*)()>& Required() const { return required; }

    // Said behind REGISTER_CLASS.
    ClassInfo& As(std::string_view fullName);  // for nested classes: "Namespace.Outer+Inner"
    ClassInfo& Order(int number);
    ClassInfo& Single();
    template <class T>
    ClassInfo& Requires() {
        required.push_back([] { return ClassSlot<T>::info; });
        return *this;
    }
    // The name of a member in files, where it differs from the one in the code.
    ClassInfo& Named(std::string_view member, std::string_view nameInFiles);
    ClassInfo& OlderName(std::string_view member, std::string_view older);
    // Where reading has a largest number, this member has none: it is only compared, as a cap is. Said before Named.
    ClassInfo& TakesAnyNumber(std::string_view member);

    // What copying one takes, worked out at the first copy.
    mutable std::shared_ptr<struct CopyPlan> copyPlan;

private:
    void FillChain() const;

    std::optional<int> order;
    bool single = false;
    std::vector<const ClassInfo* (*)()> required;
    std::vector<std::pair<std::string, std::string>> aliases;
    mutable std::vector<const ClassInfo*> chain;
    mutable std::vector<const Member*> all;
};

struct EnumInfo {
    std::string name;
    std::string shortName;
    std::vector<std::pair<std::string, std::int64_t>> values;  // in order of declaration
    std::size_t size = 4;

    EnumInfo& As(std::string_view fullName);
    std::optional<std::int64_t> Parse(std::string_view text, bool ignoreCase = false) const;
    // Its name, or the number when it has none.
    std::string NameOf(std::int64_t value) const;
    std::int64_t FirstValue() const;  // the smallest, taken as unsigned
    std::int64_t Read(const void* value) const;
    void Write(void* value, std::int64_t number) const;
};

namespace Register {
const ClassInfo* Find(std::string_view name);  // full name, or a short name that only one class has
const EnumInfo* FindEnum(std::string_view name);
const std::vector<const ClassInfo*>& Classes();  // sorted by full name
const std::vector<const EnumInfo*>& Enums();

ClassInfo& Add(const std::type_info& type, const ClassInfo*& slot);
EnumInfo& AddEnum(const std::type_info& type, const EnumInfo*& slot);
const ClassInfo* Find(const std::type_info& type);
}  // namespace Register

template <class T>
const ClassInfo& ClassOf() {
    if (!ClassSlot<T>::info) ComplainUnregistered(typeid(T).name());
    return *ClassSlot<T>::info;
}

template <class E>
std::string NameOf(E value) {
    return EnumSlot<E>::info->NameOf(std::int64_t(value));
}
template <class E>
std::optional<E> ParseEnum(std::string_view text, bool ignoreCase = false) {
    const auto value = EnumSlot<E>::info->Parse(text, ignoreCase);
    return value ? std::optional<E>(E(*value)) : std::nullopt;
}

namespace Detail {

// What a getter's result or a setter's argument is as a value: texts by value, pointers to objects as references.
template <class T>
struct Stored {
    using type = std::remove_cvref_t<T>;
};
template <class T>
    requires std::is_base_of_v<Object, T>
struct Stored<T*> {
    using type = Ref<std::remove_const_t<T>>;
};
template <>
struct Stored<std::string_view> {
    using type = std::string;
};

template <class C>
C* Self(void* self) {
    if constexpr (std::is_base_of_v<Object, C>) {
        return static_cast<C*>(static_cast<Object*>(self));
    } else if constexpr (std::is_base_of_v<Record, C>) {
        return static_cast<C*>(static_cast<Record*>(self));
    } else {
        return static_cast<C*>(self);
    }
}

template <class C, auto Pointer>
void* FieldOf(void* self) {
    return const_cast<void*>(static_cast<const void*>(&(Self<C>(self)->*Pointer)));
}

template <class C, auto Pointer, class Result, class... Args>
Operation OperationOf(std::string_view name) {
    Operation operation{name};
    if constexpr (!std::is_void_v<Result>) operation.result = &TypeOf<typename Stored<Result>::type>;
    if constexpr (sizeof...(Args) == 1) operation.argument = &TypeOf<typename Stored<Args...>::type>;
    operation.call = [](void* self, const void* argument, void* result) {
        (void)argument;
        (void)result;
        C* object = Self<C>(self);
        const auto run = [&]() -> Result {
            if constexpr (sizeof...(Args) == 1) {
                using Value = typename Stored<Args...>::type;
                return (object->*Pointer)(*const_cast<Value*>(static_cast<const Value*>(argument)));
            } else {
                return (object->*Pointer)();
            }
        };
        if constexpr (std::is_void_v<Result>) {
            run();
        } else {
            using Value = typename Stored<Result>::type;
            if (result) {
                *static_cast<Value*>(result) = Value(run());
            } else {
                run();
            }
        }
    };
    return operation;
}

template <class C, auto Pointer, class B, class Result, class... Args>
void DescribeFunction(ClassInfo& info, std::string_view name, Result (B::*)(Args...)) {
    if constexpr (sizeof...(Args) <= 1) info.operations.push_back(OperationOf<C, Pointer, Result, Args...>(name));
}
template <class C, auto Pointer, class B, class Result, class... Args>
void DescribeFunction(ClassInfo& info, std::string_view name, Result (B::*)(Args...) const) {
    if constexpr (sizeof...(Args) <= 1) info.operations.push_back(OperationOf<C, Pointer, Result, Args...>(name));
}

template <class T, class = void>
struct IsTemplated : std::false_type {};
template <template <class...> class C, class... A>
struct IsTemplated<C<A...>> : std::true_type {};

template <class T>
void Describe(ClassInfo& info);

// A base class that is a template has no file of its own in which it could be registered.
template <class B>
const ClassInfo* BaseInfo() {
    if constexpr (IsTemplated<B>::value) {
        if (!ClassSlot<B>::info) Describe<B>(Register::Add(typeid(B), ClassSlot<B>::info));
    }
    return ClassSlot<B>::info;
}

template <class T, class C>
concept Overrides = !std::is_same_v<T, void (C::*)()>;

template <class T>
unsigned HooksOf() {
    unsigned hooks = 0;
#define ENGINE_HOOK(NAME, FLAG)                                                \
    if constexpr (requires { &T::NAME; }) {                                    \
        if constexpr (Overrides<decltype(&T::NAME), Component>) hooks |= FLAG; \
    } else {                                                                   \
        hooks |= FLAG;                                                         \
    }
    ENGINE_HOOK(OnStart, HookStart)
    ENGINE_HOOK(OnFixedUpdate, HookFixedUpdate)
    ENGINE_HOOK(OnUpdate, HookUpdate)
    ENGINE_HOOK(OnLateUpdate, HookLateUpdate)
#undef ENGINE_HOOK
    return hooks;
}

void PairProperties(ClassInfo& info);

template <class T>
void Describe(ClassInfo& info) {
    namespace describe = boost::describe;
    info.isObject = std::is_base_of_v<Object, T>;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        info.create = []() -> void* {
            if constexpr (std::is_base_of_v<Object, T>) {
                return static_cast<Object*>(new T());
            } else if constexpr (std::is_base_of_v<Record, T>) {
                return static_cast<Record*>(new T());
            } else {
                return new T();
            }
        };
    }
    if constexpr (std::is_base_of_v<Component, T>) info.hooks = HooksOf<T>();
    if constexpr (describe::has_describe_bases<T>::value) {
        boost::mp11::mp_for_each<describe::describe_bases<T, describe::mod_any_access>>([&](auto base) {
            using B = typename decltype(base)::type;
            if constexpr (std::is_class_v<B>) info.baseGetters.push_back(&BaseInfo<B>);
        });
    }
    if constexpr (describe::has_describe_members<T>::value) {
        boost::mp11::mp_for_each<describe::describe_members<T, describe::mod_any_access>>([&](auto member) {
            using D = decltype(member);
            using Value = std::remove_cvref_t<decltype(std::declval<T&>().*D::pointer)>;
            info.members.push_back({D::name, &TypeOf<Value>, &FieldOf<T, D::pointer>, nullptr, nullptr, nullptr,
                                    (D::modifiers & (describe::mod_protected | describe::mod_private)) == 0});
        });
        boost::mp11::mp_for_each<describe::describe_members<T, describe::mod_any_access | describe::mod_function>>(
            [&](auto member) {
                using D = decltype(member);
                if constexpr (std::is_member_function_pointer_v<std::remove_cv_t<decltype(D::pointer)>>) {
                    DescribeFunction<T, D::pointer>(info, D::name, D::pointer);
                }
            });
        PairProperties(info);
    }
}

template <class T>
ClassInfo& RegisterClass() {
    ClassInfo& info = Register::Add(typeid(T), ClassSlot<T>::info);
    Describe<T>(info);
    return info;
}

template <class E>
EnumInfo& RegisterEnum() {
    EnumInfo& info = Register::AddEnum(typeid(E), EnumSlot<E>::info);
    info.size = sizeof(E);
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>(
        [&](auto value) { info.values.emplace_back(value.name, std::int64_t(value.value)); });
    return info;
}

}  // namespace Detail
}  // namespace Engine

#define ENGINE_JOIN2(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)

// Once in the .cpp of each class that is made or set from content; the class lists its members in its header with
// BOOST_DESCRIBE_CLASS. What follows the class sets it up: REGISTER_CLASS(GameFSM, .Order(-50).Single())
#define REGISTER_CLASS(TYPE, ...)                                                                  \
    [[maybe_unused]] static const ::Engine::ClassInfo& ENGINE_JOIN(registeredClass, __COUNTER__) = \
        ::Engine::Detail::RegisterClass<TYPE>() __VA_ARGS__;

// Once in a .cpp for each enumeration that files name; its header describes it with BOOST_DESCRIBE_ENUM.
#define REGISTER_ENUM(TYPE, ...)                                                                 \
    [[maybe_unused]] static const ::Engine::EnumInfo& ENGINE_JOIN(registeredEnum, __COUNTER__) = \
        ::Engine::Detail::RegisterEnum<TYPE>() __VA_ARGS__;
