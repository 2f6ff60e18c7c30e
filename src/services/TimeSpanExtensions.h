#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "engine/register/Register.h"
#include "engine/system/Random.h"

// Spans of time are in the clock's ticks.
namespace TimeSpanExtensions {

enum class TimerFormat {
    CountdownDefault,         // "01:30:00", "30:00"
    CountdownComponentsShort  // "01h 30m", "30m 00s"
};

// From a day on it is "2d 05h" in either format; nothing is left of a span below zero.
std::string ToString(std::int64_t span, TimerFormat format = TimerFormat::CountdownDefault);

}  // namespace TimeSpanExtensions

// A date that can be authored, in the clock's ticks.
struct UDateTime {
    std::int64_t dateTime = 0;

    operator std::int64_t() const { return dateTime; }

    BOOST_DESCRIBE_CLASS(UDateTime, (), (dateTime), (), ())
};

namespace ListExtensions {

// Every element ends at another place than before.
template <class List>
void Shuffle(List& list) {
    for (int n = int(list.size()) - 1; n > 0; n--) std::swap(list[Engine::Random::Int(0, n)], list[n]);
}

}  // namespace ListExtensions
