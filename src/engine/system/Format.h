#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

// Numbers as text and back, the same whatever language the system speaks.
namespace Engine {

class FormatArgument {
public:
    template <std::integral T>
    FormatArgument(T number) : value(Widen(number)) {}
    FormatArgument(float number) : value(number) {}
    FormatArgument(double number) : value(number) {}
    FormatArgument(const char* text) : value(std::string_view(text ? text : "")) {}
    FormatArgument(std::string_view text) : value(text) {}
    FormatArgument(const std::string& text) : value(std::string_view(text)) {}

private:
    friend std::string FormatList(std::string_view, std::initializer_list<FormatArgument>);
    using Value = std::variant<bool, std::int64_t, std::uint64_t, float, double, std::string_view>;

    template <class T>
    static Value Widen(T number) {
        if constexpr (std::same_as<T, bool>)
            return number;
        else if constexpr (std::signed_integral<T>)
            return static_cast<std::int64_t>(number);
        else
            return static_cast<std::uint64_t>(number);
    }

    Value value;
};

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

// Puts the arguments into a pattern: "{0} of {1:0000}". After the colon may stand a picture of the number ("0.00", at
// least as many digits) or a letter with a count: D2 at least two digits, F1 one decimal, N0 in groups of thousands, P0
// percent.
// "{{" is a brace. A placeholder that makes no sense is logged and stays as it is, for texts come from translators.
template <class... Arguments>
std::string Format(std::string_view pattern, const Arguments&... arguments) {
    return FormatList(pattern, {FormatArgument(arguments)...});
}

// The shortest text that reads back as the same value; "True" or "False".
template <class T>
std::string ToText(const T& value) {
    return FormatList("{0}", {FormatArgument(value)});
}

// The whole text must be one number, white space around it aside. Fractions have a point and no groups.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<bool> ParseBool(std::string_view text);  // "true" or "false" in any case

std::string_view Trim(std::string_view text);

// Letters of any alphabet in UTF-8.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace Engine
