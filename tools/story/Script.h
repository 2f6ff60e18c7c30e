#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Story {

// What is wrong in a script, as "Monday.txt:12: ...".
class Fault : public std::runtime_error {
public:
    Fault(const std::string& place, const std::string& what) : runtime_error(place + ": " + what) {}
};

// One line of a script: words, perhaps a text behind a colon, and the lines that are indented below it.
struct Line {
    std::string place;  // "Monday.txt:12"
    std::vector<std::string> words;
    std::optional<std::string> text;
    std::vector<Line> below;

    [[noreturn]] void Fail(const std::string& what) const { throw Fault(place, what); }
    // "walk Odalie Gate & look Gate" is two lines. The text and what stands below belong to the last.
    std::vector<Line> Together() const;
};

std::vector<Line> ReadScript(const std::string& file, std::string_view text);

// Takes the words of a line one by one. Whatever doesn't fit is a Fault.
class Words {
public:
    explicit Words(const Line& line) : line(line) {}

    const Line& line;

    std::string Next(std::string_view wanted);
    float Number(std::string_view wanted);
    std::string Text(std::string_view wanted);
    const std::vector<Line>& Below();

    // These take the next word only if it is what they look for.
    bool Take(std::string_view word);
    std::optional<float> TakeNumber();
    std::optional<std::string> TakeName();  // names begin with a capital, the script's own words don't
    std::optional<std::string> TakeText();

    bool AreLeft() const { return next < line.words.size(); }
    // Nothing may be left that nobody asked for.
    void End() const;

private:
    std::size_t next = 0;
    bool tookText = false;
    bool tookBelow = false;
};

}  // namespace Story
