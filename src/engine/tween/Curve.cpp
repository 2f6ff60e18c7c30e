/*
 * Evaluates curves, either by a named ease or by cubic pieces between keys sorted by time, and
 * reads and writes them as JSON. The factories differ only in the slopes they give the keys, and
 * Evaluate treats them all alike. An ease, where set, goes before the keys.
 */
#include "engine/tween/Curve.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"

namespace Engine {

namespace {

float SlopeBetween(const Curve::Key& a, const Curve::Key& b) {
    // Keys at the same time give 0 instead of a division by zero.
    return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}

}  // namespace

Curve::Curve(std::vector<Key> list) : keys(std::move(list)) {
    // Stable, so keys at one time keep their given order and can form a step.
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

Curve Curve::Constant(float value) {
    return Curve({{0, value}});
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    const float slope = SlopeBetween({fromTime, fromValue}, {toTime, toValue});
    // With the line's own slope at both ends, the cubic becomes a straight line.
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    // Slopes of 0 at both ends give a soft start and stop: a quarter of the way in time is 0.15625
    // of the way in value.
    return Curve({{fromTime, fromValue}, {toTime, toValue}});
}

Curve Curve::Of(Ease ease) {
    Curve curve;
    curve.ease = ease;
    return curve;
}

Curve Curve::Soft(std::vector<Key> points) {
    Curve curve(std::move(points));
    for (std::size_t i = 1; i + 1 < curve.keys.size(); i++) {
        Key& key = curve.keys[i];
        const float before = SlopeBetween(curve.keys[i - 1], key);
        const float after = SlopeBetween(key, curve.keys[i + 1]);
        // The harmonic mean stays near the flatter side: slopes 1 and 3 give 1.5. Opposite signs
        // or a flat side give 0, which also avoids dividing by zero. The first and last key keep
        // their slopes.
        key.in = key.out = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
    return curve;
}

float Curve::Evaluate(float time) const {
    if (ease) return EaseValue(*ease, time);
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;

    // The returns above leave only times strictly between the ends, so next has a key before it,
    // and span is above 0.
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    const Key& a = *(next - 1);
    const Key& b = *next;
    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float t2 = t * t, t3 = t2 * t;
    // Slopes are per second while t runs from 0 to 1, hence the factor span.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * a.out * span + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * b.in * span;
}

namespace Detail {

template <>
void ReadCustom<Curve>(void* value, const Json& json) {
    Curve& curve = *static_cast<Curve*>(value);
    if (json.is_number()) {
        curve = Curve::Constant(json.get<float>());
        return;
    }
    if (json.is_string()) {
        const auto ease = ParseEnum<Ease>(json.get<std::string>());
        if (!ease) throw std::runtime_error("unknown ease \"" + json.get<std::string>() + "\"");
        curve = Curve::Of(*ease);
        return;
    }
    const auto rows = json.get<std::vector<std::vector<float>>>();
    std::vector<Curve::Key> keys;
    for (const auto& row : rows) {
        if (row.size() != 2 && row.size() != 4)
            throw std::runtime_error("a curve's key is [time, value] or [time, value, in, out]");
        keys.push_back({row[0], row[1]});
    }
    // Soft slopes are worked out for all keys first, then rows of four put their own in place. For
    // [0, 0], [1, 1], [2, 4] the middle key gets 1.5 and the ends 0.
    const Curve soft = Curve::Soft(keys);
    keys = soft.Keys();
    for (const auto& row : rows) {
        if (row.size() != 4) continue;
        for (Curve::Key& key : keys) {
            if (key.time == row[0] && key.value == row[1]) key = {row[0], row[1], row[2], row[3]};
        }
    }
    curve = Curve(keys);
}

template <>
void WriteCustom<Curve>(const void* value, Json& json) {
    const Curve& curve = *static_cast<const Curve*>(value);
    if (curve.NamedEase()) {
        json = NameOf(*curve.NamedEase());
        return;
    }
    json = Json::array();
    // Slopes are always written, so reading takes them as they are. A constant becomes a list of
    // one key.
    for (const Curve::Key& key : curve.Keys()) json.push_back({key.time, key.value, key.in, key.out});
}

}  // namespace Detail
}  // namespace Engine
