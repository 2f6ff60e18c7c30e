#pragma once

#include <optional>
#include <vector>

#include "engine/register/Types.h"
#include "engine/tween/Ease.h"

namespace Engine {

// A value over time that authors draw: keys, and how steeply the line enters and leaves each. In files it is a list of
// keys [time, value] or [time, value, slope in, slope out], the name of an ease ("OutQuad"), or one number that never
// changes. Keys without slopes are joined softly.
class Curve {
public:
    struct Key {
        float time = 0;
        float value = 0;
        float in = 0;  // value per second
        float out = 0;
        friend bool operator==(const Key&, const Key&) = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);

    static Curve Constant(float value);
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    static Curve Of(Ease ease);  // from 0 to 1 in one second
    // Through these points, softly: flat at every turn of direction.
    static Curve Soft(std::vector<Key> points);

    // Before the first key and after the last one, their values hold. An empty curve is 0.
    float Evaluate(float time) const;
    bool Empty() const { return keys.empty() && !ease; }
    float EndTime() const { return ease ? 1 : keys.empty() ? 0 : keys.back().time; }
    const std::vector<Key>& Keys() const { return keys; }
    std::optional<Ease> NamedEase() const { return ease; }
    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> keys;
    std::optional<Ease> ease;
};

namespace Detail {
template <>
struct TypeMaker<Curve> : CustomMaker<Curve> {};
template <>
void ReadCustom<Curve>(void* value, const Json& json);
template <>
void WriteCustom<Curve>(const void* value, Json& json);
}  // namespace Detail

}  // namespace Engine
