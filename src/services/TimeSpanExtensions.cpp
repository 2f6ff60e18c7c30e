/*
 * Turns a tick count into short countdown text: whole seconds are split into units, and only the
 * largest that apply are printed.
 */
#include "services/TimeSpanExtensions.h"

#include <algorithm>

#include "engine/system/Clock.h"
#include "engine/system/Format.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(UDateTime)

std::string TimeSpanExtensions::ToString(std::int64_t span, TimerFormat format) {
    // Dividing whole numbers drops the started second, so a countdown already reads "00:00" during
    // its last one.
    const std::int64_t all = std::max<std::int64_t>(span, 0) / Engine::Clock::TicksPerSecond;
    // Days have no upper limit, the rest wrap: 93,784 seconds give 1 day, 2 hours, 3 minutes and 4
    // seconds.
    const std::int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
    const auto text = [](const char* key) { return LocalizationManager::Instance()->GetText(key); };
    if (days > 0) return Engine::Format("{0}{1} {2:d2}{3}", days, text("DAY_SHORT"), hours, text("HOUR_SHORT"));
    if (format == TimerFormat::CountdownDefault) {
        return hours > 0 ? Engine::Format("{0:d2}:{1:d2}:{2:d2}", hours, minutes, seconds)
                         : Engine::Format("{0:d2}:{1:d2}", minutes, seconds);
    }
    constexpr const char* pattern = "{0:d2}{1} {2:d2}{3}";
    return hours > 0 ? Engine::Format(pattern, hours, text("HOUR_SHORT"), minutes, text("MINUTES_SHORT"))
                     : Engine::Format(pattern, minutes, text("MINUTES_SHORT"), seconds, text("SECONDS_SHORT"));
}
