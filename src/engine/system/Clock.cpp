#include "engine/system/Clock.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <optional>

#include "engine/system/Format.h"

namespace Engine::Clock {
namespace {

struct SetTime {
    std::int64_t utc;
    std::int64_t zoneOffset;
};

std::optional<SetTime> set;

}  // namespace

std::int64_t Utc() {
    if (set) return set->utc;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100;
}

std::int64_t Local() {
    if (set) return set->utc + set->zoneOffset;
    const std::int64_t utc = Utc();
    const std::time_t seconds = (utc - UnixEpoch) / TicksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    return utc + local.tm_gmtoff * TicksPerSecond;
}

void Set(std::int64_t utcTicks, std::int64_t zoneOffsetTicks) {
    set = SetTime{utcTicks, zoneOffsetTicks};
}

void Advance(double seconds) {
    if (set) set->utc += std::llround(seconds * TicksPerSecond);
}

void FollowSystem() {
    set.reset();
}

std::int64_t ToTicks(const Date& date) {
    using namespace std::chrono;
    const sys_days day = year(date.year) / month(date.month) / date.day;
    const std::int64_t seconds = (date.hour * 60 + date.minute) * 60 + date.second;
    return UnixEpoch + day.time_since_epoch().count() * TicksPerDay + seconds * TicksPerSecond +
           date.millisecond * (TicksPerSecond / 1000);
}

Date ToDate(std::int64_t ticks) {
    using namespace std::chrono;
    const year_month_day day(sys_days(days((ticks / TicksPerDay) - UnixEpoch / TicksPerDay)));
    const int milliseconds = static_cast<int>(ticks % TicksPerDay / (TicksPerSecond / 1000));
    const int seconds = milliseconds / 1000;
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            seconds / 3600,
            seconds / 60 % 60,
            seconds % 60,
            milliseconds % 1000};
}

std::string ToText(std::int64_t ticks) {
    const Date date = ToDate(ticks);
    return Format("{0:0000}-{1:00}-{2:00}T{3:00}:{4:00}:{5:00}", date.year, date.month, date.day, date.hour,
                  date.minute, date.second);
}

}  // namespace Engine::Clock
