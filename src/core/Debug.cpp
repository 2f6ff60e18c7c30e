/*
 * Turns the parts of a message into text and hands the joined line to the engine's log at the
 * level asked for.
 */
#include "core/Debug.h"

#include <charconv>

#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Gemvale::Core {

Debug::Part::Part(float value) {
    char buffer[32];
    // to_chars writes no terminating zero, so the end pointer it returns marks where the text
    // stops.
    text.assign(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

std::string Debug::Part::NameOf(const Engine::Object* object) {
    return object ? object->ToText() : "null";
}

std::string Debug::Part::NameOf(const Engine::EnumInfo* type, std::int64_t value) {
    // An enum without registered type information appears as its bare number.
    return type ? type->NameOf(value) : std::to_string(value);
}

void Debug::LogException(const std::exception& exception) {
    if (Enabled) Engine::Log::Exception(exception);
}

// Enabled is not looked at here; the templates that call this have already done so.
void Debug::Write(Level level, std::initializer_list<Part> parts) {
    std::string message;
    for (const Part& part : parts) message += part.Text();
    switch (level) {
        case Level::Info:
            return Engine::Log::Info(message);
        case Level::Warning:
            return Engine::Log::Warning(message);
        case Level::Error:
            return Engine::Log::Error(message);
    }
}

}  // namespace Gemvale::Core
