#pragma once

#include <array>
#include <cmath>
#include <functional>
#include <type_traits>
#include <vector>

#include "engine/Math.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Object.h"
#include "engine/tween/Curve.h"
#include "engine/tween/Ease.h"

// Values that move by themselves: MoveLocal(tile, {0, 1, 0}, 0.2f).SetEase(Ease::OutBack).OnComplete({this,
// &View::Land});
//
// A tween runs in game time, also while its target is inactive, and ends without a call when its target is destroyed.
// Its start value is read when it begins to play; its end value is hit exactly. A duration of 0 completes at the next
// tween step, never inside the call that starts it. Of two tweens on one thing, the one started last writes last.
namespace Engine {

class SceneObject;

// Names a running tween; copies name the same one. Everything here can also be said after the start, does nothing once
// the tween has ended, and co_await waits for its end.
class Tween {
public:
    Tween SetEase(Ease ease) const;  // OutQuad without it
    Tween SetEase(const Curve& curve) const;
    Tween SetDelay(float seconds) const;
    Tween SetLoops(int count, LoopKind kind = LoopKind::Restart) const;  // -1 never ends
    Tween SetLate() const;  // steps after the frame's animation, and so has the last word

    Tween OnPlay(Action action) const;             // after the delay
    Tween OnUpdate(Callback<float> action) const;  // with the time's fraction, before easing
    Tween OnComplete(Action action) const;
    Tween OnKill(Action action) const;  // also after completion

    // Ends it where it is, or at its end, which calls back inside this call.
    void Kill(bool complete = false) const;
    bool IsActive() const;
    bool IsPlaying() const;  // active, and its delay is over
    float Duration() const;  // of one pass
    bool IsDone() const { return !IsActive(); }

private:
    friend class TweenPool;
    std::uint32_t slot = 0;
    std::uint32_t generation = 0;
};

// Tweens one after the other or side by side; itself a tween. They are set up before they are added.
class Sequence : public Tween {
public:
    Sequence Append(Tween tween) const;
    Sequence Join(Tween tween) const;  // begins with the one that was appended last
    Sequence Interval(float seconds) const;
    Sequence Call(Action action) const;

private:
    friend class TweenPool;
    explicit Sequence(Tween tween) : Tween(tween) {}
};
// Ends without a call when its owner is destroyed; without an owner it always runs.
Sequence StartSequence(Object* owner = nullptr);

// Ends all tweens of this target, also those in sequences: the object that was handed over when they started.
void KillAll(const Object* target, bool complete = false);

Tween MoveLocal(SceneObject* object, Vector3 to, float seconds);
Tween MoveLocalX(SceneObject* object, float to, float seconds);
Tween MoveLocalY(SceneObject* object, float to, float seconds);
Tween MoveLocalZ(SceneObject* object, float to, float seconds);
Tween MoveWorld(SceneObject* object, Vector3 to, float seconds);
Tween MoveWorldX(SceneObject* object, float to, float seconds);
Tween MoveWorldY(SceneObject* object, float to, float seconds);
Tween MoveWorldZ(SceneObject* object, float to, float seconds);
// From where it is then, below its parent.
Tween MoveBy(SceneObject* object, Vector3 offset, float seconds);
// In world space, beginning at the first point, at an even pace.
Tween Path(SceneObject* object, std::vector<Vector3> points, float seconds, PathKind kind = PathKind::Linear,
           int resolution = 10);

Tween ScaleTo(SceneObject* object, Vector3 to, float seconds);
Tween ScaleTo(SceneObject* object, float to, float seconds);
// The short way round.
Tween RotateTo(SceneObject* object, Vector3 euler, float seconds, bool inWorld = false);
Tween RotateTo(SceneObject* object, Quaternion to, float seconds, bool inWorld = false);

// Swings out by the punch and back, so many times a second, and ends exactly where it began. An elasticity of 0 never
// swings to the other side.
Tween PunchScale(SceneObject* object, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
// Trembles by up to so many degrees on each axis and returns exactly.
Tween ShakeRotation(SceneObject* object, float seconds, Vector3 strength = {0, 0, 90}, int vibrato = 10,
                    float randomness = 90, bool fadeOut = true);
Tween ShakePosition(SceneObject* object, float seconds, Vector3 strength, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
// For a camera: trembles across its view.
template <class C>
Tween ShakeCamera(C* camera, float seconds, Vector3 strength, int vibrato = 10, float randomness = 90,
                  bool fadeOut = true) {
    return ShakePosition(camera ? camera->Host() : nullptr, seconds, strength, vibrato, randomness, fadeOut);
}

namespace Tweens {
// One frame of all tweens; the late ones follow after the animation.
void Step(bool late);
int Count();
}  // namespace Tweens

namespace Detail {

// What a tween reads and writes of its target: up to four numbers.
using Numbers = std::array<float, 4>;
struct TweenProperty {
    Numbers (*read)(Object& target);
    void (*write)(Object& target, const Numbers& numbers);
};
Tween StartTween(Object* target, const TweenProperty& property, const Numbers& to, float seconds);
// Calls the function with the eased fraction. Without an owner it always runs.
Tween StartFraction(Object* owner, bool owned, float seconds, std::function<void(float)> function);

template <class T>
T Between(const T& from, const T& to, float fraction) {
    if (fraction == 1) return to;
    if constexpr (std::is_integral_v<T>) {
        return T(std::llround(double(from) + (double(to) - double(from)) * fraction));
    } else if constexpr (std::is_same_v<T, Colour>) {
        return {from.r + (to.r - from.r) * fraction, from.g + (to.g - from.g) * fraction,
                from.b + (to.b - from.b) * fraction, from.a + (to.a - from.a) * fraction};
    } else {
        return T(from + (to - from) * fraction);
    }
}

}  // namespace Detail

// Any value: Value(this, 0, coins, 0.5f, [this](int shown) { ... }); ends with its owner.
template <class T, class F>
    requires std::is_invocable_v<F&, T>
Tween Value(Object* owner, T from, std::type_identity_t<T> to, float seconds, F onUpdate) {
    return Detail::StartFraction(owner, true, seconds, [from, to, onUpdate](float fraction) mutable {
        onUpdate(Detail::Between<T>(from, to, fraction));
    });
}
template <class T, class F>
    requires std::is_invocable_v<F&, T>
Tween Value(T from, std::type_identity_t<T> to, float seconds, F onUpdate) {
    return Detail::StartFraction(nullptr, false, seconds, [from, to, onUpdate](float fraction) mutable {
        onUpdate(Detail::Between<T>(from, to, fraction));
    });
}

// Of anything with a colour: sprite, image, text, material.
template <class T>
Tween ColourTo(T* target, const Colour& to, float seconds) {
    static constexpr Detail::TweenProperty property{
        [](Object& object) {
            const Colour colour = static_cast<T&>(object).Colour();
            return Detail::Numbers{colour.r, colour.g, colour.b, colour.a};
        },
        [](Object& object, const Detail::Numbers& n) {
            static_cast<T&>(object).SetColour(Colour{n[0], n[1], n[2], n[3]});
        }};
    return Detail::StartTween(target, property, {to.r, to.g, to.b, to.a}, seconds);
}

// The alpha of anything with an alpha (a canvas group) or a colour.
template <class T>
Tween Fade(T* target, float alpha, float seconds) {
    static constexpr Detail::TweenProperty property{[](Object& object) {
                                                        T& one = static_cast<T&>(object);
                                                        if constexpr (requires { one.SetAlpha(1.0f); }) {
                                                            return Detail::Numbers{one.Alpha()};
                                                        } else {
                                                            return Detail::Numbers{one.Colour().a};
                                                        }
                                                    },
                                                    [](Object& object, const Detail::Numbers& n) {
                                                        T& one = static_cast<T&>(object);
                                                        if constexpr (requires { one.SetAlpha(1.0f); }) {
                                                            one.SetAlpha(n[0]);
                                                        } else {
                                                            one.SetColour(one.Colour().WithAlpha(n[0]));
                                                        }
                                                    }};
    return Detail::StartTween(target, property, {alpha}, seconds);
}

// How much of an image is filled.
template <class T>
Tween Fill(T* image, float amount, float seconds) {
    static constexpr Detail::TweenProperty property{
        [](Object& object) { return Detail::Numbers{static_cast<T&>(object).FillAmount()}; },
        [](Object& object, const Detail::Numbers& n) { static_cast<T&>(object).SetFillAmount(n[0]); }};
    return Detail::StartTween(image, property, {amount}, seconds);
}

template <class T>
Tween ColourTo(const Ref<T>& target, const Colour& to, float seconds) {
    return ColourTo(static_cast<T*>(target), to, seconds);
}
template <class T>
Tween Fade(const Ref<T>& target, float alpha, float seconds) {
    return Fade(static_cast<T*>(target), alpha, seconds);
}
template <class T>
Tween Fill(const Ref<T>& image, float amount, float seconds) {
    return Fill(static_cast<T*>(image), amount, seconds);
}

}  // namespace Engine
