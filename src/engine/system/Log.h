#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

// What the game has to say to whoever runs it: one line a message on the error stream, always written at once.
namespace Engine::Log {

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
void Exception(const std::exception& exception);

enum class Level { Info, Warning, Error };

struct Line {
    Level level;
    std::string text;
};

// Listens to the log while it lives, so that a test can tell what was said. Captures may be nested; each hears all.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    std::vector<Line> Lines() const;
    int Errors() const { return Count(Level::Error); }
    int Warnings() const { return Count(Level::Warning); }
    bool Contains(std::string_view part) const;

private:
    int Count(Level level) const;
};

}  // namespace Engine::Log
