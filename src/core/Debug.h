/*
 * Gives callers a log that takes any mix of strings, numbers, enums and engine objects. Each Log
 * variant checks Enabled, wraps its arguments in Part, which picks the text form by type, and
 * passes them to Write, which joins them in order without separators.
 */
#pragma once

#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/objects/Object.h"
#include "engine/register/Types.h"

namespace Gemvale::Core {

// The framework's own log. It is silent until somebody who looks for a fault switches it on, and costs next to nothing
// until then: the parts of a message are put together only when it is written.
class Debug {
public:
    static inline bool Enabled = false;

    class Part {
    public:
        // A null string becomes empty text, while a null object pointer is written as "null".
        Part(const char* text) : text(text ? text : "") {}
        Part(std::string_view text) : text(text) {}
        Part(const std::string& text) : text(text) {}
        Part(bool value) : text(value ? "True" : "False") {}
        Part(int value) : text(std::to_string(value)) {}
        Part(std::int64_t value) : text(std::to_string(value)) {}
        Part(std::size_t value) : text(std::to_string(value)) {}
        Part(float value);
        // Without this overload an object pointer would convert to bool and be logged as "True".
        template <class T>
            requires std::is_base_of_v<Engine::Object, T>
        Part(T* object) : text(NameOf(object)) {}
        template <class T>
        Part(const Engine::Ref<T>& object) : text(NameOf(object.Readable())) {}
        // The info slot may still be null, in which case NameOf falls back to the number.
        template <class E>
            requires std::is_enum_v<E>
        Part(E value) : text(NameOf(Engine::EnumSlot<E>::info, std::int64_t(value))) {}

        const std::string& Text() const { return text; }

    private:
        static std::string NameOf(const Engine::Object* object);
        static std::string NameOf(const Engine::EnumInfo* type, std::int64_t value);
        std::string text;
    };

    template <class... Parts>
    static void Log(const Parts&... parts) {
        // Past this check the arguments become text. Whatever a caller computes to pass in is
        // computed even while the log is off.
        if (Enabled) Write(Level::Info, {Part(parts)...});
    }
    template <class... Parts>
    static void LogWarning(const Parts&... parts) {
        if (Enabled) Write(Level::Warning, {Part(parts)...});
    }
    template <class... Parts>
    static void LogError(const Parts&... parts) {
        if (Enabled) Write(Level::Error, {Part(parts)...});
    }
    static void LogException(const std::exception& exception);

private:
    enum class Level { Info, Warning, Error };
    static void Write(Level level, std::initializer_list<Part> parts);
};

}  // namespace Gemvale::Core
