#pragma once

#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {

// One line of the option panel: a value to read and perhaps to change, or something to do.
struct DebugOption {
    enum class Kind { Switch, Whole, Real, Text, Choice, Action };
    using Value = std::variant<bool, int, float, std::string>;  // a choice goes by its name

    std::string category;  // "Match-3/Gravity" stands below "Match-3"
    std::string name;
    Kind kind = Kind::Action;
    std::function<Value()> get;
    std::function<void(const Value&)> set;  // none when it can only be read
    std::function<void()> action;
    std::vector<std::string> choices;

    // Of the kind that the getter gives: bool, int, float, string or a registered enumeration.
    template <class Get, class T = std::invoke_result_t<Get>>
    static DebugOption Of(std::string category, std::string name, Get get,
                          std::type_identity_t<std::function<void(T)>> set = {}) {
        DebugOption option{std::move(category), std::move(name)};
        if constexpr (std::is_enum_v<T>) {
            option.kind = Kind::Choice;
            for (const auto& choice : EnumSlot<T>::info->values) option.choices.push_back(choice.first);
            option.get = [get] { return NameOf(get()); };
            if (set)
                option.set = [set](const Value& value) { set(ParseEnum<T>(std::get<std::string>(value)).value()); };
        } else {
            option.kind = Kind(Value(T()).index());
            option.get = get;
            if (set) option.set = [set](const Value& value) { set(std::get<T>(value)); };
        }
        return option;
    }
    // Of a member that lasts as long as its container does.
    template <class T>
    static DebugOption Member(std::string category, std::string name, T& member) {
        return Of(
            std::move(category), std::move(name), [&member] { return member; }, [&member](T value) { member = value; });
    }
    static DebugOption Action(std::string category, std::string name, std::function<void()> action) {
        return {.category = std::move(category), .name = std::move(name), .action = std::move(action)};
    }
};

// Options that come and go together.
class OptionContainer : public Object {
public:
    // With the name of an option whose value has to be read again.
    Event<OptionContainer*, const std::string&> PropertyChanged;

    // Asked once, when the container is added to the panel.
    virtual std::vector<DebugOption> Options() = 0;
    virtual void OnPropertyChanged(const std::string& propertyName) { PropertyChanged(this, propertyName); }

protected:
    // The same option, giving notice after each write.
    DebugOption Notifying(DebugOption option) {
        option.set = [this, name = option.name, set = std::move(option.set)](const DebugOption::Value& value) {
            set(value);
            OnPropertyChanged(name);
        };
        return option;
    }
};

}  // namespace Engine
