/*
 * Writes each message to stderr and hands a copy to every living Capture. Captures are entered in
 * a shared map under their own address, from constructor to destructor, and one mutex guards both
 * the map and the output, so lines from several threads don't mix.
 */
#include "engine/system/Log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>
#include <typeinfo>

#include <cxxabi.h>

namespace Engine::Log {
namespace {

// The mixer and the web library may speak from threads of their own, and objects may speak while the program ends.
struct Listeners {
    std::mutex guard;
    std::map<const Capture*, std::vector<Line>> lines;
};

Listeners& Heard() {
    static auto* const listeners = new Listeners;
    return *listeners;
}

void Write(Level level, std::string_view text) {
    // Indexed by Level, so the order must match the enum's.
    static constexpr const char* marks[] = {"", "warning: ", "error: "};
    Listeners& heard = Heard();
    std::lock_guard lock(heard.guard);
    std::fprintf(stderr, "%s%.*s\n", marks[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
    std::fflush(stderr);
    for (auto& [capture, lines] : heard.lines) lines.push_back({level, std::string(text)});
}

std::string TypeName(const std::exception& exception) {
    int status = 0;
    // The demangled name comes from malloc and is freed below; when it is null, the raw name
    // serves.
    char* readable = abi::__cxa_demangle(typeid(exception).name(), nullptr, nullptr, &status);
    std::string name = readable ? readable : typeid(exception).name();
    std::free(readable);
    return name;
}

}  // namespace

void Info(std::string_view text) {
    Write(Level::Info, text);
}
void Warning(std::string_view text) {
    Write(Level::Warning, text);
}
void Error(std::string_view text) {
    Write(Level::Error, text);
}
void Exception(const std::exception& exception) {
    Error(TypeName(exception) + ": " + exception.what());
}

Capture::Capture() {
    std::lock_guard lock(Heard().guard);
    // Looking up the key creates the empty list that Write appends to.
    Heard().lines[this];
}

Capture::~Capture() {
    std::lock_guard lock(Heard().guard);
    Heard().lines.erase(this);
}

std::vector<Line> Capture::Lines() const {
    // Gives a copy made under the lock, so Contains and Count can search it without holding the
    // mutex, which can't be locked twice by one thread.
    std::lock_guard lock(Heard().guard);
    return Heard().lines[this];
}

bool Capture::Contains(std::string_view part) const {
    return std::ranges::any_of(Lines(), [&](const Line& line) { return line.text.find(part) != std::string::npos; });
}

int Capture::Count(Level level) const {
    return static_cast<int>(std::ranges::count(Lines(), level, &Line::level));
}

}  // namespace Engine::Log
