/*
 * Turns UTF-8 into code points and back, the functions for whole texts looping over those for one
 * letter. A broken sequence costs one byte, and reading goes on right behind it.
 */
#include "engine/system/Utf8.h"

namespace Engine {

char32_t TakeLetter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text[0]);
    // Bytes from 0x80 to 0xC1 can't begin a letter and give 0.
    const std::size_t size = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC2 ? 2 : 0;
    char32_t letter = size > 1 ? first & (0x7F >> size) : first;
    bool sound = size != 0 && size <= text.size();
    for (std::size_t i = 1; sound && i < size; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        sound = (next & 0xC0) == 0x80;
        letter = letter << 6 | (next & 0x3F);
    }
    text.remove_prefix(sound ? size : 1);
    return sound ? letter : NoLetter;
}

void AppendLetter(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (letter < 0x80) return add(letter);
    const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    // The shift makes the leading byte's mark in the low eight bits: U+20AC has more = 2, so 0xE0
    // | 0x2 is E2, then 82 and AC follow.
    add((0xFF80 >> more) | letter >> (6 * more));
    for (int i = more - 1; i >= 0; i--) add(0x80 | (letter >> (6 * i) & 0x3F));
}

std::u32string FromUtf8(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    while (!text.empty()) letters += TakeLetter(text);
    return letters;
}

std::string ToUtf8(std::u32string_view text) {
    std::string bytes;
    for (const char32_t letter : text) AppendLetter(bytes, letter);
    return bytes;
}

}  // namespace Engine
