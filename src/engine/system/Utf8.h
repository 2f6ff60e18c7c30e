#pragma once

#include <string>
#include <string_view>

namespace Engine {

inline constexpr char32_t NoLetter = U'\uFFFD';

// Takes the first letter off a text that isn't empty. A byte that is no UTF-8 is taken alone, as NoLetter.
char32_t TakeLetter(std::string_view& text);
void AppendLetter(std::string& text, char32_t letter);

std::u32string FromUtf8(std::string_view text);
std::string ToUtf8(std::u32string_view text);

}  // namespace Engine
