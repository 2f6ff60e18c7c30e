#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class LogLevel { Info, Warning, Error };

struct LogLine {
    LogLevel level;
    std::string text;
};

// What the game has to say to whoever runs it: one line a message on the error stream, always written at once.
class Log {
public:
    static void Info(std::string_view text);
    static void Warning(std::string_view text);
    static void Error(std::string_view text);
    static void Exception(const std::exception& exception);

    class Capture;
};

// While it lives, messages are collected here instead of being written. Captures nest: the innermost one collects.
class Log::Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    std::vector<LogLine> Lines() const;
    int Errors() const { return Count(LogLevel::Error); }
    int Warnings() const { return Count(LogLevel::Warning); }
    bool Contains(std::string_view part) const;

private:
    friend class Log;
    int Count(LogLevel level) const;

    std::vector<LogLine> lines;
    Capture* outer;
};

}  // namespace Engine
