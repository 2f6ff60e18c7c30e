/*
 * Turns the text of a script into a tree of lines by their indents, then hands out the words of a
 * line one by one. ReadScript builds the tree, and ReadLine splits a row into words and text. A
 * Words keeps its position in one line and notes whether the text and the lines below were asked
 * for. End comes last and fails on what was left over. Errors are thrown as a Fault that carries
 * the place of the line.
 */
#include "story/Script.h"

#include <sstream>

#include "engine/system/Format.h"

namespace Story {

namespace {

Line ReadLine(std::string place, std::string_view row) {
    Line line{std::move(place)};
    const std::size_t colon = row.find(':');
    if (colon != std::string_view::npos) line.text = Engine::Trim(row.substr(colon + 1));
    // Without a colon, npos makes this the whole row.
    std::istringstream words{std::string(row.substr(0, colon))};
    for (std::string word; words >> word;) line.words.push_back(word);
    if (line.words.empty()) line.Fail("a line begins with a word");
    if (line.text && line.text->empty()) line.Fail("a text must follow the colon");
    if (line.text && line.text->find_first_of("\"@") != std::string::npos) {
        line.Fail("a text can hold neither \" nor @; quote with “ and ”");
    }
    return line;
}

}  // namespace

std::vector<Line> Line::Together() const {
    std::vector<Line> parts{{place}};
    for (const std::string& word : words) {
        // An & before the first word or after another & adds no part; one at the end leaves an
        // empty part, which fails below.
        if (word != "&") {
            parts.back().words.push_back(word);
        } else if (!parts.back().words.empty()) {
            parts.push_back({place});
        }
    }
    if (parts.back().words.empty()) Fail("something must follow the &");
    parts.back().text = text;
    parts.back().below = below;
    return parts;
}

std::vector<Line> ReadScript(const std::string& file, std::string_view text) {
    struct Level {
        std::size_t indent;
        std::vector<Line>* lines;
    };
    std::vector<Line> script;
    std::vector<Level> levels{{0, &script}};
    std::istringstream rows{std::string(text)};
    int number = 0;
    for (std::string row; std::getline(rows, row);) {
        const std::string place = file + ":" + std::to_string(++number);
        // A row of just spaces or a carriage return is skipped, yet counted, so places match the
        // file.
        const std::size_t indent = row.find_first_not_of(" \r");
        if (indent == std::string::npos || row[indent] == '#') continue;
        // With indents 0, 4, 2 the 4 opens a level below the first line, the 2 closes it and then
        // fails, as it isn't 0. The pointer into below holds because its parent list grows only
        // after the deeper level is gone.
        if (indent > levels.back().indent && !levels.back().lines->empty()) {
            levels.push_back({indent, &levels.back().lines->back().below});
        }
        while (indent < levels.back().indent) levels.pop_back();
        if (indent != levels.back().indent || row[indent] == '\t') throw Fault(place, "this indent fits no line above");
        levels.back().lines->push_back(ReadLine(place, row));
    }
    return script;
}

std::string Words::Next(std::string_view wanted) {
    if (!AreLeft()) line.Fail(std::string(wanted) + " is missing");
    return line.words[next++];
}

float Words::Number(std::string_view wanted) {
    const std::optional<float> number = TakeNumber();
    if (!number) line.Fail(std::string(wanted) + " is missing");
    return *number;
}

std::string Words::Text(std::string_view wanted) {
    if (!line.text) line.Fail(std::string(wanted) + " is missing behind a colon");
    return *TakeText();
}

const std::vector<Line>& Words::Below() {
    tookBelow = true;
    return line.below;
}

bool Words::Take(std::string_view word) {
    if (!AreLeft() || line.words[next] != word) return false;
    next++;
    return true;
}

std::optional<float> Words::TakeNumber() {
    const std::optional<float> number = AreLeft() ? Engine::ParseFloat(line.words[next]) : std::nullopt;
    if (number) next++;
    return number;
}

std::optional<std::string> Words::TakeName() {
    // The cast matters because isupper is undefined for negative values, which a char can have in
    // UTF-8 text.
    if (!AreLeft() || !std::isupper(static_cast<unsigned char>(line.words[next].front()))) return std::nullopt;
    return line.words[next++];
}

std::optional<std::string> Words::TakeText() {
    tookText = true;
    return line.text;
}

void Words::End() const {
    if (AreLeft()) line.Fail("\"" + line.words[next] + "\" means nothing here");
    if (line.text && !tookText) line.Fail("\"" + line.words.front() + "\" takes no text");
    if (!line.below.empty() && !tookBelow) line.below.front().Fail("nothing can stand below the line above");
}

}  // namespace Story
