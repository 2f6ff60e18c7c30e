/*
 * Runs coroutines in stretches from one wait to the next. StartRoutine wraps one in a RoutineRun
 * and runs it to its first wait; each wait records in the run which frame goes on next and what it
 * waits for, and Keep files the run in the list for that wait. The scheduler functions go through
 * these lists and call Continue on the runs that are due. A run whose owner's counters have
 * changed is cancelled, and is freed when a later pass finds it.
 */
#include "engine/objects/Routine.h"

#include <vector>

#include "engine/Time.h"
#include "engine/objects/Life.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/system/Log.h"

namespace Engine {

// One started routine with all that it awaits inside: a stack of frames of which the innermost runs.
class RoutineRun : public std::enable_shared_from_this<RoutineRun> {
public:
    enum class Waiting { Nothing, Time, Frame, Condition, Scene, FixedStep, EndOfFrame };

    RoutineRun(Component* owner, Routine routine)
        : owner(owner), sleeps(owner->Host()->sleeps), epoch(owner->routineEpoch), root(std::move(routine)) {
        root.frame.promise().run = this;
        next = root.frame;
    }

    // Its object is destroyed or was deactivated, or somebody stopped it.
    bool IsCancelled() const {
        // StopAllRoutines only raises the owner's routineEpoch: runs started at 3 are cancelled
        // once it reads 4, while those started afterwards carry 4 and go on. The host's sleeps
        // counter is compared in the same way.
        return stopped || !owner || owner->Host()->sleeps != sleeps || owner->routineEpoch != epoch;
    }
    bool IsRunning() const { return !finished && !IsCancelled(); }
    bool HasFinished() const { return finished; }

    void Stop() {
        stopped = true;
        // A routine may stop itself, and a frame must not be destroyed while it is executing, so
        // Continue does the freeing after the stretch.
        if (!inStretch) Free();
    }

    // Runs until the next wait. A loop, since handing over from frame to frame would fill the stack.
    void Continue() {
        // The stretch may drop the last other pointer to this run.
        const auto keep = shared_from_this();
        waiting = Waiting::Nothing;
        condition = nullptr;
        inStretch = true;
        while (next && waiting == Waiting::Nothing && !IsCancelled()) std::exchange(next, {}).resume();
        inStretch = false;
        // With no wait set, the loop ended because the outermost frame left next empty. An
        // exception sets stopped, so it does not count as finished.
        if (waiting == Waiting::Nothing && !IsCancelled()) finished = true;
        if (!IsRunning()) Free();
    }

    // A wait begun in frame 7 ends in frame 8 at the earliest, even with 0 seconds. Scene waits
    // skip that test and can end in the frame they began; fixed-step and end-of-frame runs are due
    // whenever their list is gone through.
    bool IsOver() {
        switch (waiting) {
            case Waiting::Time:
                return begun < Time::Frame() && Time::NowExact() >= due;
            case Waiting::Frame:
                return begun < Time::Frame();
            case Waiting::Condition:
                return begun < Time::Frame() && condition();
            case Waiting::Scene:
                return condition();
            default:
                return true;
        }
    }

    void Wait(Waiting kind) {
        waiting = kind;
        begun = Time::Frame();
    }
    void Free() {
        // root is emptied before the frames go, so a destructor that calls Stop again finds
        // nothing left to destroy.
        Routine ended = std::move(root);
        next = {};
    }

    Ref<Component> owner;
    std::uint32_t sleeps;
    std::uint32_t epoch;
    Routine root;
    Routine::Frame next;
    Waiting waiting = Waiting::Nothing;
    std::int64_t begun = 0;
    double due = 0;
    std::function<bool()> condition;
    bool inStretch = false;
    bool stopped = false;
    bool finished = false;
};

namespace {

using Runs = std::vector<std::shared_ptr<RoutineRun>>;
using Waiting = RoutineRun::Waiting;

struct Timer {
    Ref<Object> owner;
    double due;
    std::int64_t begun;
    std::function<void()> function;
};

struct Schedule {
    Runs perFrame, fixedStep, endOfFrame;
    std::vector<Timer> timers;
    // What is being gone through; kept from frame to frame for its memory.
    Runs resumed;
    std::vector<Timer> ringing;
};

Schedule& TheSchedule() {
    static auto* schedule = new Schedule();
    return *schedule;
}

Runs& ListOf(Waiting waiting) {
    Schedule& schedule = TheSchedule();
    if (waiting == Waiting::FixedStep) return schedule.fixedStep;
    if (waiting == Waiting::EndOfFrame) return schedule.endOfFrame;
    return schedule.perFrame;
}

void Keep(std::shared_ptr<RoutineRun> run) {
    if (run->IsRunning()) ListOf(run->waiting).push_back(std::move(run));
}

// The list is swapped out first, so runs filed during the pass land in the emptied list and wait
// for the next pass. All passes share the resumed buffer, so one must not start inside another.
void Resume(Runs& list, bool onlyScenes = false) {
    Runs& waiting = TheSchedule().resumed;
    waiting.swap(list);
    for (auto& run : waiting) {
        if (!run->IsRunning()) {
            run->Free();
            continue;
        }
        const bool asked = !onlyScenes || run->waiting == Waiting::Scene;
        bool over = false;
        if (asked) Guarded(run->owner, [&] { over = run->IsOver(); });
        if (over) run->Continue();
        Keep(std::move(run));
    }
    waiting.clear();
}

}  // namespace

void RoutineScheduler::AfterUpdate() {
    Schedule& schedule = TheSchedule();
    Resume(schedule.perFrame);
    schedule.ringing.swap(schedule.timers);
    // Timers added by a ringing function go to the emptied timers list. One set in frame 10 rings
    // in frame 11 at the earliest, and one whose owner is gone is dropped unrung.
    for (Timer& timer : schedule.ringing) {
        if (!timer.owner) continue;
        if (timer.begun < Time::Frame() && Time::NowExact() >= timer.due) {
            Guarded(timer.owner, timer.function);
        } else {
            schedule.timers.push_back(std::move(timer));
        }
    }
    schedule.ringing.clear();
}
void RoutineScheduler::AfterFixedStep() {
    Resume(TheSchedule().fixedStep);
}
void RoutineScheduler::AtEndOfFrame() {
    Resume(TheSchedule().endOfFrame);
}
void RoutineScheduler::ResumeAfterSceneLoad() {
    Resume(TheSchedule().perFrame, true);
}

void RoutineScheduler::FreeEnded() {
    for (Runs* list : {&TheSchedule().perFrame, &TheSchedule().fixedStep, &TheSchedule().endOfFrame}) {
        Runs ended;  // what a routine gives back when it goes may start others
        std::erase_if(*list, [&](const auto& run) {
            if (!run->IsRunning()) ended.push_back(run);
            return !run->IsRunning();
        });
        for (const auto& run : ended) run->Free();
    }
}

void RoutineScheduler::Clear() {
    TheSchedule() = {};
}

RoutineHandle StartRoutine(Component* owner, Routine routine) {
    RoutineHandle handle;
    // An empty handle reports HasFinished as true, so awaiting it goes straight on.
    if (owner && !owner->IsAlive()) return handle;
    if (!owner || !owner->Host()->ActiveInHierarchy()) {
        Log::Error("[" + (owner ? owner->ToText() : "none") + "] can't start a routine: the object isn't active");
        return handle;
    }
    handle.run = std::make_shared<RoutineRun>(owner, std::move(routine));
    handle.run->Continue();
    Keep(handle.run);
    return handle;
}

void StopAllRoutines(Component* owner) {
    owner->routineEpoch++;
}

bool RoutineHandle::IsRunning() const {
    return run && run->IsRunning();
}
bool RoutineHandle::HasFinished() const {
    return !run || run->HasFinished();
}
void RoutineHandle::Stop() const {
    if (run) run->Stop();
}

void After(Object* owner, float seconds, std::function<void()> function) {
    TheSchedule().timers.push_back({owner, Time::NowExact() + seconds, Time::Frame(), std::move(function)});
}

// --- What the compiler asks of a routine -----------------------------------------------------------------------------

void Routine::Inner::await_suspend(Frame outer) const noexcept {
    // Only notes the links; control returns to the loop in Continue, which resumes the inner frame
    // next.
    inner.promise().outer = outer;
    inner.promise().run = outer.promise().run;
    inner.promise().run->next = inner;
}

void Routine::Final::await_suspend(Frame ended) const noexcept {
    // Passes the turn back to the awaiting frame. The outermost frame has none, which leaves next
    // empty and ends the loop.
    ended.promise().run->next = ended.promise().outer;
}

void Routine::promise_type::unhandled_exception() {
    LogCurrentException(run->owner);
    // Stops the whole run: the frames that await this one are not resumed, and the exception does
    // not reach them.
    run->stopped = true;
}

Routine::Pause Routine::promise_type::await_transform(Seconds wait) {
    // After the wait the run goes on directly in this frame, however deeply it is nested, without
    // passing through the outer ones.
    run->next = Frame::from_promise(*this);
    run->Wait(Waiting::Time);
    run->due = Time::NowExact() + wait.value;
    return Pause(false);
}
Routine::Pause Routine::promise_type::await_transform(NextFrame) {
    run->next = Frame::from_promise(*this);
    run->Wait(Waiting::Frame);
    return Pause(false);
}
Routine::Pause Routine::promise_type::await_transform(NextFixedStep) {
    run->next = Frame::from_promise(*this);
    run->Wait(Waiting::FixedStep);
    return Pause(false);
}
Routine::Pause Routine::promise_type::await_transform(EndOfFrame) {
    run->next = Frame::from_promise(*this);
    run->Wait(Waiting::EndOfFrame);
    return Pause(false);
}
Routine::Pause Routine::promise_type::await_transform(Until wait) {
    return Pause(WaitFor(std::move(wait.predicate), false));
}
Routine::Pause Routine::promise_type::await_transform(const RoutineHandle& other) {
    return Pause(WaitFor([other] { return other.HasFinished(); }, false));
}

bool Routine::promise_type::WaitFor(std::function<bool()> done, bool forScene) {
    // A condition that already holds leaves no wait behind, and the frame goes on without
    // suspending.
    if (done()) return true;
    run->next = Frame::from_promise(*this);
    run->Wait(forScene ? Waiting::Scene : Waiting::Condition);
    run->condition = std::move(done);
    return false;
}

}  // namespace Engine
