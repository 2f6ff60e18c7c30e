#pragma once

#include <cstdint>
#include <string>

// The time of day, in ticks of 100 ns since the first day of year 1. It follows the system's clock until it is set;
// from then on it stands still and moves only when it is told to, in the time zone UTC unless another offset is given.
namespace Engine::Clock {

constexpr std::int64_t TicksPerSecond = 10'000'000;
constexpr std::int64_t TicksPerDay = 86'400 * TicksPerSecond;
constexpr std::int64_t UnixEpoch = 719'162 * TicksPerDay;  // 1 January 1970

std::int64_t Utc();
std::int64_t Local();

void Set(std::int64_t utcTicks, std::int64_t zoneOffsetTicks = 0);
void Advance(double seconds);  // only after Set
void FollowSystem();

struct Date {
    int year = 1;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int millisecond = 0;
};

std::int64_t ToTicks(const Date& date);
Date ToDate(std::int64_t ticks);

std::string ToText(std::int64_t ticks);  // "2024-05-01T18:30:00"

}  // namespace Engine::Clock
