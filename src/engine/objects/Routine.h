#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/objects/Object.h"

namespace Engine {

class Component;
class Routine;
class RoutineRun;
class SceneLoad;

// What a routine can wait for, besides other routines and everything that has an IsDone() (tweens, scene loads, web
// requests): co_await Seconds{0.2f};
struct Seconds {  // of game time; 0 still takes a frame
    float value;
    explicit Seconds(float value) : value(value) {}
};
struct NextFrame {
    NextFrame() {}
};
struct NextFixedStep {
    NextFixedStep() {}
};
struct EndOfFrame {
    EndOfFrame() {}
};
struct Until {  // tested on arrival, where true costs no frame, then once a frame
    std::function<bool()> predicate;
    explicit Until(std::function<bool()> predicate) : predicate(std::move(predicate)) {}
};

// Names a running routine. Copies name the same one.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;
    void Stop() const;
    bool HasFinished() const;  // ran to its end; false for ever when it was stopped

private:
    friend class RoutineRun;
    friend RoutineHandle StartRoutine(Component*, Routine);
    std::shared_ptr<RoutineRun> run;
};

template <class T>
concept Awaited = requires(const T& thing) {
    { thing.IsDone() } -> std::convertible_to<bool>;
};

// A function that waits: its body runs in stretches between one co_await and the next. Parameters by value and as
// Refs; no capturing lambdas.
class Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    // Suspends until the run's scheduler finds that the wait is over.
    struct Pause {
        bool ready;
        explicit Pause(bool ready) : ready(ready) {}
        bool await_ready() const noexcept { return ready; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const noexcept {}
    };
    template <class T>
    struct PauseFor {
        T thing;
        bool ready;
        PauseFor(T thing, bool ready) : thing(std::move(thing)), ready(ready) {}
        bool await_ready() const noexcept { return ready; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        decltype(auto) await_resume() const {
            if constexpr (requires { thing.Result(); }) return thing.Result();
        }
    };
    struct Inner {
        Frame inner;
        explicit Inner(Frame inner) : inner(inner) {}
        bool await_ready() const noexcept { return !inner; }
        void await_suspend(Frame outer) const noexcept;
        void await_resume() const noexcept {}
    };
    struct Final {
        Final() {}
        bool await_ready() const noexcept { return false; }
        void await_suspend(Frame ended) const noexcept;
        void await_resume() const noexcept {}
    };

    struct promise_type {
        RoutineRun* run = nullptr;
        Frame outer;

        Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();

        Pause await_transform(Seconds wait);
        Pause await_transform(NextFrame);
        Pause await_transform(NextFixedStep);
        Pause await_transform(EndOfFrame);
        Pause await_transform(Until wait);
        // An independent routine: it goes on when the waiter is stopped; who waits for a stopped one is not resumed.
        Pause await_transform(const RoutineHandle& other);
        Inner await_transform(const Routine& inner) { return Inner(inner.frame); }
        template <Awaited T>
        PauseFor<std::remove_cvref_t<T>> await_transform(T&& thing) {
            const bool ready =
                WaitFor([thing]() { return thing.IsDone(); }, std::is_same_v<std::remove_cvref_t<T>, SceneLoad>);
            return PauseFor<std::remove_cvref_t<T>>(std::forward<T>(thing), ready);
        }

    private:
        bool WaitFor(std::function<bool()> done, bool forScene);
    };

    Routine() = default;
    explicit Routine(Frame frame) : frame(frame) {}
    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine() {
        if (frame) frame.destroy();
    }

private:
    friend class RoutineRun;
    Frame frame;
};

// Runs the first stretch inside the call. On an inactive object nothing runs and an error is logged. The routine ends
// silently when its object is destroyed or deactivated, not when the component is merely disabled.
RoutineHandle StartRoutine(Component* owner, Routine routine);
void StopAllRoutines(Component* owner);

// Calls the function after so much game time; runs on while its owner is inactive, and ends with it.
void After(Object* owner, float seconds, std::function<void()> function);

}  // namespace Engine
