/*
 * Turns values into text and text into values without asking the process's locale. FormatList
 * walks the pattern and, for each placeholder, visits the argument's variant: without a style it
 * goes to a Plain overload, with one to Write, which builds on Fixed, PadWhole and Group. An empty
 * optional means "can't be done" throughout, and FormatList then leaves the placeholder standing.
 * The parsers share one strict core that must use up the whole trimmed text.
 */
#include "engine/system/Format.h"

#include <locale.h>
#include <wctype.h>
#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/system/Log.h"
#include "engine/system/Utf8.h"

namespace Engine {
namespace {

// Also keeps Fixed within its buffer.
constexpr int MaximumDigits = 99;

template <class T>
std::string Shortest(T number) {
    // to_chars would write "nan" and "inf", so these are handled first. Without a precision it
    // gives the shortest digits that read back the same; the range only chooses the notation: 0.5
    // stays "0.5", while 1e15 becomes "1e+15".
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
    const T size = std::abs(number);
    const bool plain = size == 0 || (size >= T(1e-5) && size < T(1e15));
    char text[64];
    const auto end = std::to_chars(text, text + sizeof text, number,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific)
                         .ptr;
    return {text, end};
}

// For a bool this exact overload wins over the integral template below, which would give "1" or
// "0".
std::string Plain(bool value) {
    return value ? "True" : "False";
}
std::string Plain(std::string_view value) {
    return std::string(value);
}
std::string Plain(float value) {
    return Shortest(value);
}
std::string Plain(double value) {
    return Shortest(value);
}
std::string Plain(std::integral auto value) {
    return std::to_string(value);
}

// Halves go to the even digit.
std::string Fixed(double number, int decimals) {
    // The largest double has 309 digits before the point; with a sign, the point and 99 decimals
    // that makes 410 characters.
    char text[512];
    const auto end = std::to_chars(text, text + sizeof text, number, std::chars_format::fixed, decimals).ptr;
    std::string digits(text, end);
    // Rounding can leave a minus before nothing but zeros: -0.001 with two decimals is "-0.00" and
    // becomes "0.00".
    const bool isZero = digits.find_first_not_of("-0.") == std::string::npos;
    return isZero && digits.starts_with('-') ? digits.substr(1) : digits;
}

// Whole numbers don't pass through double, which would lose digits of large 64-bit values. The
// decimals are just zeros: 5 with two gives "5.00".
std::string Fixed(std::integral auto number, int decimals) {
    std::string digits = std::to_string(number);
    if (decimals > 0) digits.append(".").append(decimals, '0');
    return digits;
}

std::string PadWhole(std::string number, std::size_t digits) {
    const std::size_t sign = number.starts_with('-');
    // Counts the digits between the sign and the point. "-5.2" has one, so padding to three puts
    // two zeros after the sign: "-005.2".
    const std::size_t whole = std::min(number.find('.'), number.size()) - sign;
    if (whole < digits) number.insert(sign, digits - whole, '0');
    return number;
}

std::string Group(std::string number) {
    const std::size_t sign = number.starts_with('-');
    // Works from the right, so an insertion doesn't shift the places still to come. In
    // "-1234567.5" commas go in at 5 and then at 2, giving "-1,234,567.5". Stopping at sign + 3
    // keeps "123" and "-123" free of a leading comma.
    for (std::size_t i = std::min(number.find('.'), number.size()); i > sign + 3;) number.insert(i -= 3, ",");
    return number;
}

std::optional<std::string> Write(auto number, std::string_view style) {
    if constexpr (std::floating_point<decltype(number)>) {
        if (!std::isfinite(number)) return Shortest(number);
    }
    if (style.find_first_not_of("0.") == std::string_view::npos) {
        // A picture such as "000.00" has three whole digits and two decimals, so 7.5 becomes
        // "007.50". A second point makes it invalid.
        const std::size_t whole = std::min(style.find('.'), style.size());
        const std::size_t decimals = whole < style.size() ? style.size() - whole - 1 : 0;
        if (decimals > MaximumDigits || style.find('.', whole + 1) != std::string_view::npos) return std::nullopt;
        return PadWhole(Fixed(number, static_cast<int>(decimals)), whole);
    }
    const std::string_view countText = style.substr(1);
    const std::optional<int> count = countText.empty() ? std::nullopt : ParseInt(countText);
    // A missing count is fine and gets the letter's default; one that is no number or out of range
    // spoils the style.
    if (!countText.empty() && (!count || *count < 0 || *count > MaximumDigits)) return std::nullopt;
    switch (style[0]) {
        case 'd':
        case 'D':
            if (std::floating_point<decltype(number)>) return std::nullopt;
            return PadWhole(Fixed(number, 0), count.value_or(1));
        case 'f':
        case 'F':
            return Fixed(number, count.value_or(2));
        case 'n':
        case 'N':
            return Group(Fixed(number, count.value_or(2)));
        case 'p':
        case 'P':
            // The value is a fraction of one: 0.256 with P1 gives "25.6%".
            return Group(Fixed(static_cast<double>(number) * 100, count.value_or(2))) + "%";
        default:
            return std::nullopt;
    }
}

// A truth value or a text takes no style, so "{0:D2}" with one of them counts as a placeholder
// that can't be filled.
std::optional<std::string> Write(bool, std::string_view) {
    return std::nullopt;
}
std::optional<std::string> Write(std::string_view, std::string_view) {
    return std::nullopt;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
    text = Trim(text);
    // from_chars knows no plus sign, so one is dropped. "+-5" keeps its plus and is refused,
    // instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Refuses what is out of the type's range as well as leftovers: "12a" stops before the "a".
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

template <class T>
std::optional<T> ParseFinite(std::string_view text) {
    const std::optional<T> value = Parse<T>(text);
    // from_chars also reads "inf" and "nan", which are turned down here.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

std::string ChangeCase(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
    static const locale_t neutral = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string changed;
    changed.reserve(text.size());
    while (!text.empty()) {
        const std::string_view before = text;
        const char32_t letter = TakeLetter(text);
        // What can't be read as a letter is copied byte for byte; the two sizes tell how much was
        // taken. If the locale couldn't be made, the whole text passes unchanged this way.
        if (letter == NoLetter || !neutral) {
            changed += before.substr(0, before.size() - text.size());
        } else {
            AppendLetter(changed, char32_t(change(letter, neutral)));
        }
    }
    return changed;
}

}  // namespace

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    // The argument's number, a colon and its style, as they stand between two braces.
    const auto fill = [&](std::string_view placeholder) -> std::optional<std::string> {
        // Without a colon the whole placeholder is the index, and the style below comes out empty.
        const std::size_t colon = std::min(placeholder.find(':'), placeholder.size());
        const std::optional<int> index = ParseInt(placeholder.substr(0, colon));
        if (!index || *index < 0 || static_cast<std::size_t>(*index) >= arguments.size()) return std::nullopt;
        const std::string_view style = placeholder.substr(std::min(colon + 1, placeholder.size()));
        return std::visit(
            [&](const auto& value) { return style.empty() ? std::optional(Plain(value)) : Write(value, style); },
            arguments.begin()[*index].value);
    };

    std::string text;
    text.reserve(pattern.size() + 16);
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const char letter = pattern[i];
        const bool isDoubled = i + 1 < pattern.size() && pattern[i + 1] == letter;
        if ((letter == '{' || letter == '}') && isDoubled) {
            // Writes one brace and steps over its twin; this holds for "}}" too.
            text += pattern[i++];
            continue;
        }
        const std::size_t end = letter == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (end != std::string_view::npos) {
            if (const auto filled = fill(pattern.substr(i + 1, end - i - 1))) {
                text += *filled;
                i = end;
                continue;
            }
        }
        // Only the brace is copied and the scan goes on right behind it, so a later placeholder
        // still has its chance: in "{a{0}" the "{0}" is filled.
        if (letter == '{')
            Log::Error("The text \"" + std::string(pattern) + "\" has a placeholder that can't be filled");
        text += letter;
    }
    return text;
}

std::optional<int> ParseInt(std::string_view text) {
    return Parse<int>(text);
}
std::optional<std::int64_t> ParseInt64(std::string_view text) {
    return Parse<std::int64_t>(text);
}
std::optional<float> ParseFloat(std::string_view text) {
    return ParseFinite<float>(text);
}
std::optional<double> ParseDouble(std::string_view text) {
    return ParseFinite<double>(text);
}

std::optional<bool> ParseBool(std::string_view text) {
    const std::string word = ToLower(Trim(text));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}

// The result is a view into the given text and must not outlive it.
std::string_view Trim(std::string_view text) {
    constexpr std::string_view space = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(space);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(space) - first + 1);
}

std::string ToUpper(std::string_view text) {
    return ChangeCase(text, towupper_l);
}
std::string ToLower(std::string_view text) {
    return ChangeCase(text, towlower_l);
}

}  // namespace Engine
