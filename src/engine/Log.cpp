/*
 * Writes messages to the error stream or, while a Capture lives, stores them there. Info, Warning
 * and Error take one mutex and tell Write where the line goes. The captures form a chain through
 * outer, with innermost at its newest end. The same mutex covers the chain and the collected
 * lines, so a capture can be read while other threads log.
 */
#include "engine/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <typeinfo>

#include <cxxabi.h>

namespace Engine {
namespace {

// The mixer and web libraries may speak from threads of their own.
std::mutex& Guard() {
    // Never deleted, so that messages can still be logged while static objects are being destroyed
    // at exit.
    static auto* const guard = new std::mutex;
    return *guard;
}

Log::Capture* innermost = nullptr;

// __cxa_demangle allocates its result, so it has to be freed here. On failure the status isn't 0,
// the raw name serves instead, and freeing null does nothing.
std::string TypeName(const std::exception& exception) {
    int status = 0;
    char* readable = abi::__cxa_demangle(typeid(exception).name(), nullptr, nullptr, &status);
    std::string name = status == 0 ? readable : typeid(exception).name();
    std::free(readable);
    return name;
}

}  // namespace

// The caller must hold Guard(), since collected belongs to a capture that other threads may use.
static void Write(LogLevel level, std::string_view text, std::vector<LogLine>* collected) {
    if (collected) {
        collected->push_back({level, std::string(text)});
        return;
    }
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    // A string_view needn't end in a null character, so its length is passed along.
    std::fprintf(stderr, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
    std::fflush(stderr);
}

void Log::Info(std::string_view text) {
    std::lock_guard lock(Guard());
    Write(LogLevel::Info, text, innermost ? &innermost->lines : nullptr);
}

void Log::Warning(std::string_view text) {
    std::lock_guard lock(Guard());
    Write(LogLevel::Warning, text, innermost ? &innermost->lines : nullptr);
}

void Log::Error(std::string_view text) {
    std::lock_guard lock(Guard());
    Write(LogLevel::Error, text, innermost ? &innermost->lines : nullptr);
}

// Takes no lock, because Error does and the mutex isn't recursive. A std::runtime_error holding
// "x" is logged as "std::runtime_error: x".
void Log::Exception(const std::exception& exception) { Error(TypeName(exception) + ": " + exception.what()); }

Log::Capture::Capture() {
    std::lock_guard lock(Guard());
    outer = innermost;
    innermost = this;
}

Log::Capture::~Capture() {
    std::lock_guard lock(Guard());
    // Captures must end in the reverse order of their creation; otherwise innermost could be set
    // back to one that is already gone.
    innermost = outer;
}

std::vector<LogLine> Log::Capture::Lines() const {
    std::lock_guard lock(Guard());
    return lines;
}

bool Log::Capture::Contains(std::string_view part) const {
    std::lock_guard lock(Guard());
    return std::any_of(lines.begin(), lines.end(),
                       [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
}

int Log::Capture::Count(LogLevel level) const {
    std::lock_guard lock(Guard());
    return static_cast<int>(
        std::count_if(lines.begin(), lines.end(), [&](const LogLine& line) { return line.level == level; }));
}

}  // namespace Engine
