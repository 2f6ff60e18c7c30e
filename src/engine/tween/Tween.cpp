/*
 * Moves values over game time. Tweens live in one pool, and a Tween is only a slot number with a
 * generation, which the pool checks before it touches anything. A start function takes a slot, the
 * setters change its data, and Step adds the frame's time and calls Show. Show turns time into a
 * pass, a fraction and an eased value, which goes to Write or, for a sequence, to its children.
 * Callbacks may end tweens or start new ones, so a handle is looked up again after them, and what
 * has ended stays in memory until the outermost call returns.
 */
#include "engine/tween/Tween.h"

#include <limits>
#include <memory>

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

namespace Engine {

using Detail::Numbers;
using Detail::TweenProperty;

namespace {

// Decides how Write reads the numbers in `to`: as the end for Numbers and Turn, as a strength for
// Punch, Shake and ShakeTurn. For By they are an offset until TakeStart adds the start value.
// Path, Function and Sequence leave them alone.
enum class Motion : std::uint8_t { Numbers, By, Turn, Punch, Shake, ShakeTurn, Path, Function, Sequence };

// What only some tweens have.
struct Extras {
    // Kept apart from Data so that a plain movement allocates nothing; ExtrasOf makes them on
    // first use.
    Action onPlay, onComplete, onKill;
    Callback<float> onUpdate;
    Curve curve;
    std::function<void(float)> function;
    std::vector<Vector3> points;  // of a path or a shake
    std::vector<float> lengths;   // along the path, up to each point
    // Counts the stretches between turning points: 5 swings have 4 peaks, since both ends are at
    // rest.
    int swings = 0;
    float elasticity = 1;
    // Degrees by which a shake's next swing may stray, to either side, from straight back.
    float randomness = 0;
    bool fadeOut = true;
    Numbers shaken{};  // where a shake has put its target

    // Start and end are seconds within one pass of the sequence. The end includes the part's delay
    // and loops as they were when it was added. While done is set, Forward passes the part over;
    // Backward clears it so that the part can play again.
    struct Child {
        Tween tween;
        float start;
        float end;
        bool done;
    };
    std::vector<Child> children;
    // Where the part appended last begins, and so where Join puts the next one.
    float lastStart = 0;
    float shown = 0;  // how far the children have come in this pass
    // The pass shown last. A higher one tells ShowChildren that the old pass still has to be
    // finished.
    int pass = 0;
};

// One slot, used by one tween after another. Start sets it up anew; the extras are gone by then,
// since Drop moves them out.
struct Data {
    // Begins at 1 because 0 marks a Tween that names nothing. Drop raises it, which makes the
    // copies of the old handle stale at once.
    std::uint32_t generation = 1;
    Motion motion = Motion::Numbers;
    Ease ease = Ease::OutQuad;
    LoopKind loopKind = LoopKind::Restart;
    bool owned = false;
    // Set when the start value has been read. It stays set when a sequence repeats, so the part
    // returns to the same start in later passes.
    bool begun = false;
    bool late = false;
    bool isChild = false;
    int loops = 1;
    float seconds = 0;
    float delay = 0;
    // Seconds since the start, delay included. Step doesn't advance it for a part of a sequence,
    // which is given its time by the sequence.
    double time = 0;
    Ref<Object> target;
    const TweenProperty* property = nullptr;
    Numbers from{}, to{};
    std::unique_ptr<Extras> extras;

    // A duration of 0 is not endless whatever the loops say, which keeps Show from dividing by 0.
    bool Endless() const { return loops < 0 && seconds > 0; }
    // Without the delay: 3 loops of 0.5 seconds give 1.5. A count of 0 or below is taken as one
    // pass.
    double Total() const { return double(seconds) * std::max(loops, 1); }
};

// Times are sums of frames, which miss a duration by a hair.
constexpr double hair = 1e-5;

}  // namespace

// All tweens. Their places in memory never move, since tweens are started and ended while others run.
class TweenPool {
public:
    // Never deleted, so it can still be used while static objects are destroyed at exit.
    static TweenPool& The() {
        static auto* pool = new TweenPool();
        return *pool;
    }

    // Null for an empty or ended tween. The pointer stays valid afterwards, but the slot may be
    // given to another tween as soon as this one ends, so ask again after calling the game.
    Data* Get(const Tween& tween) {
        if (tween.generation == 0) return nullptr;
        Data& data = At(tween.slot);
        return data.generation == tween.generation ? &data : nullptr;
    }

    Tween Start(Object* target, bool owned, Motion motion, float seconds) {
        // An empty Tween comes back for a missing owner. Setters on it do nothing, so callers can
        // chain without a check.
        if (owned && (!target || !target->IsAlive())) return {};
        if (vacant.empty()) Grow();
        Tween tween;
        tween.slot = vacant.back();
        vacant.pop_back();
        Data& data = At(tween.slot);
        tween.generation = data.generation;
        data.motion = motion;
        // A sequence runs evenly by default, as its parts bring their own easing.
        data.ease = motion == Motion::Sequence ? Ease::Linear : Ease::OutQuad;
        data.loopKind = LoopKind::Restart;
        data.owned = owned;
        data.begun = data.late = data.isChild = false;
        data.loops = 1;
        // A negative duration becomes 0 and so ends at the first step after the delay.
        data.seconds = std::max(seconds, 0.0f);
        data.delay = 0;
        data.time = 0;
        data.target = target;
        data.property = nullptr;
        running.push_back(tween);
        return tween;
    }

    Extras& ExtrasOf(Data& data) {
        if (!data.extras) data.extras = std::make_unique<Extras>();
        return *data.extras;
    }

    // Runs the tweens whose late flag matches, in the order of their start. Parts of sequences are
    // skipped, since their sequence moves them through Forward.
    void Step(bool late) {
        const float delta = Time::Delta();
        if (delta <= 0) return;
        const Running guard(*this);
        const std::size_t count = running.size();  // what is started inside waits for the next step
        for (std::size_t i = 0; i < count; i++) {
            // A copy, because a callback may start a tween and make the vector move its elements.
            const Tween tween = running[i];
            Data* data = Get(tween);
            if (!data || data->isChild || data->late != late) continue;
            // Comes before Show, which reads the target without asking whether it is still there.
            if (IsOrphan(*data)) {
                Drop(tween, false, false);
                continue;
            }
            data->time += delta;
            if (Show(tween, data->time)) Drop(tween, true, true);
        }
        // Ended entries are removed only after the loop, so that its indices hold. This also
        // sweeps up those that were killed between two steps.
        if (std::exchange(anyEnded, false)) std::erase_if(running, [&](const Tween& tween) { return !Get(tween); });
    }

    // Completing shows the last value first and then drops the tween, so onUpdate comes before
    // onComplete and onKill. If a callback in Show has already ended it, the handle is stale and
    // Drop does nothing.
    void Kill(const Tween& tween, bool complete) {
        Data* data = Get(tween);
        if (!data) return;
        const Running guard(*this);
        if (IsOrphan(*data)) {
            Drop(tween, false, false);
            return;
        }
        if (complete) {
            // An endless tween has no total, so the next boundary between passes is taken: 5
            // seconds into passes of 2 gives (2 + 1) * 2 = 6.
            double end = data->Total();
            if (data->Endless())
                end = (std::floor(std::max(data->time - data->delay, 0.0) / data->seconds) + 1) * data->seconds;
            Show(tween, data->delay + end);
        }
        Drop(tween, complete, true);
    }

    void KillAll(const Object* target, bool complete) {
        if (!target) return;
        // Kill leaves ended entries in the list, so the indices stay right while callbacks run.
        // Tweens that those callbacks start lie beyond the count and are spared.
        for (std::size_t i = 0, count = running.size(); i < count; i++) {
            const Tween tween = running[i];
            const Data* data = Get(tween);
            // Compared by id. Tweens without an owner are not matched, even if they have a target.
            if (data && data->owned && data->target.Id() == target->InstanceId()) Kill(tween, complete);
        }
    }

    // Places a tween in a sequence and lengthens the sequence to hold it. Append a 1 second part,
    // Join one of 0.5 with a delay of 0.2, then Append one of 2: they lie at 0 to 1, 0 to 0.7 and
    // 1 to 3, and the sequence lasts 3. Delay, loops and duration are read here, so later changes
    // to them don't move the parts that follow.
    void Add(const Sequence& sequence, const Tween& tween, bool joins) {
        Data* data = Get(sequence);
        Data* child = Get(tween);
        if (!data || !child || data == child) return;
        Extras& more = ExtrasOf(*data);
        if (!joins) more.lastStart = data->seconds;
        // From here on Step leaves it alone; otherwise it would be moved twice a frame.
        child->isChild = true;
        child->loops = std::max(child->loops, 1);  // nothing would follow an endless one
        const float end = more.lastStart + child->delay + float(child->Total());
        more.children.push_back({tween, more.lastStart, end, false});
        data->seconds = std::max(data->seconds, end);
    }

    static Sequence AsSequence(const Tween& tween) { return Sequence(tween); }

    int Count() {
        return int(std::count_if(running.begin(), running.end(), [&](const Tween& tween) { return Get(tween); }));
    }

    void Clear() {
        // Goes through a copy and tells nobody. Handles that the game still holds become stale
        // through the generation.
        for (const Tween& tween : std::vector<Tween>(running)) Drop(tween, false, false);
        running.clear();
        // The same shakes come again after a reset.
        chance = 1;
    }

    // Its own numbers, so that shakes don't change what the game draws by lot.
    float Chance() {
        // Unsigned overflow wraps, as is wanted here. The shift leaves 24 bits, which a float
        // holds exactly, so the result runs from 0 to just below 1.
        chance = chance * 1664525u + 1013904223u;
        return float(chance >> 8) / float(1 << 24);
    }

private:
    static constexpr std::uint32_t chunk = 512;

    // While tweens call the game, what has ended must stay in memory: it may be the caller.
    struct Running {
        TweenPool& pool;
        explicit Running(TweenPool& pool) : pool(pool) { pool.depth++; }
        ~Running() {
            if (--pool.depth > 0) return;
            // Taken out before it is destroyed: a captured object's destructor may end more
            // tweens, and these then go into a fresh list.
            const auto ended = std::exchange(pool.ended, {});
        }
    };

    // Slot 513 is the second place of the second chunk. The outer vector may move its pointers
    // when it grows, but the chunks stay where they are.
    Data& At(std::uint32_t slot) { return chunks[slot / chunk][slot % chunk]; }

    void Grow() {
        const auto first = std::uint32_t(chunks.size()) * chunk;
        chunks.push_back(std::make_unique<Data[]>(chunk));
        // Pushed in reverse, since Start takes from the back: the lowest slot is used first.
        for (std::uint32_t i = chunk; i-- > 0;) vacant.push_back(first + i);
    }

    // Its target is gone, or those of all its parts are.
    bool IsOrphan(const Data& data) {
        // For an owned tween only its own target counts, even if it is a sequence.
        if (data.owned) return !data.target;
        if (data.motion != Motion::Sequence || !data.extras) return false;
        bool any = false;
        for (const Extras::Child& child : data.extras->children) {
            const Data* part = Get(child.tween);
            // Parts without an owner don't keep a sequence alive. One Call and one move whose
            // object is gone make an orphan, and the Call is not made.
            if (!part || !part->owned) continue;
            if (part->target) return false;
            any = true;
        }
        return any;
    }

    // The type_identity_t lets the callback alone decide the argument types, so that values are
    // converted to them.
    template <class... Args>
    void Tell(const Data& data, const Callback<Args...>& callback, std::type_identity_t<Args>... args) {
        if (!callback) return;
        try {
            callback(args...);
        } catch (...) {
            // An exception from the game ends here; the other tweens still get their step.
            LogCurrentException(data.target);
        }
    }

    // Ends a tween and frees its slot. The order matters: the generation is raised before anyone
    // is told, so a Kill from within a callback finds nothing to do and cannot come round again.
    void Drop(const Tween& tween, bool completed, bool tells) {
        Data* data = Get(tween);
        if (!data) return;
        data->generation++;
        anyEnded = true;
        vacant.push_back(tween.slot);
        // Taken out before the callbacks, because one of them may start a tween in this very slot.
        std::unique_ptr<Extras> extras = std::move(data->extras);
        if (!extras) return;
        const Running guard(*this);
        Extras& more = *extras;
        // Only the pointer moves, so `more` stays valid. The guard keeps it alive until the
        // outermost call has returned.
        ended.push_back(std::move(extras));
        if (tells && completed) Tell(*data, more.onComplete);
        // Parts are dropped as not completed, since Forward has already told onComplete to those
        // that came to their end. They get their onKill before the sequence gets its own.
        for (const Extras::Child& child : more.children) Drop(child.tween, false, tells);
        if (tells) Tell(*data, more.onKill);
    }

    // Brings a tween to this time since its start. True when that is its end; the caller then ends it.
    bool Show(const Tween& tween, double time) {
        // The caller must know that the tween is running and not an orphan.
        Data& data = *Get(tween);
        if (time < data.delay - hair) return false;
        if (!data.begun) {
            data.begun = true;
            TakeStart(data);
            if (data.extras && data.extras->onPlay) {
                Tell(data, data.extras->onPlay);
                // onPlay may have killed it. False then means that nothing is left for the caller
                // to end.
                if (!Get(tween)) return false;
            }
        }

        const double position = std::max(time - data.delay, 0.0);
        // With a duration of 0 this is true right away, so the division below is not reached.
        const bool atEnd = !data.Endless() && position >= data.Total() - hair;
        // The values for the end: the last pass, complete. Before it, 0.8 seconds into 3 loops of
        // 0.5 makes 1.6 passes, so pass 1 and fraction 0.6.
        int pass = std::max(data.loops, 1) - 1;
        float fraction = 1;
        if (!atEnd) {
            const double passes = position / data.seconds;
            pass = int(passes);
            fraction = float(passes - pass);
        }
        // Odd passes of a Yoyo run backwards: fraction 0.6 becomes place 0.4. With 2 loops it
        // therefore ends where it began.
        const float place = data.loopKind == LoopKind::Yoyo && pass % 2 == 1 ? 1 - fraction : fraction;
        const Extras* more = data.extras.get();
        // A curve goes before the ease, which is why setting an ease clears the curve.
        float eased = more && !more->curve.Empty() ? more->curve.Evaluate(place) : EaseValue(data.ease, place);

        if (data.motion == Motion::Sequence) {
            ShowChildren(tween, pass, eased * data.seconds);
        } else {
            // Adds one whole distance for each pass already done: from 0 to 10, half way through
            // pass 2 and without easing, 2.5 gives 25.
            if (data.loopKind == LoopKind::Incremental) eased += float(pass);
            try {
                Write(data, eased);
            } catch (...) {
                LogCurrentException(data.target);
            }
        }
        if (!Get(tween)) return false;
        if (more && more->onUpdate) {
            // Gets the fraction and not the place, so it rises from 0 to 1 on the way back of a
            // Yoyo too.
            Tell(data, more->onUpdate, fraction);
            if (!Get(tween)) return false;
        }
        return atEnd;
    }

    // Brings the parts to a time within this pass, in whichever direction that lies. An ease that
    // swings back, or a Yoyo, makes the time fall.
    void ShowChildren(const Tween& tween, int pass, float at) {
        Data& data = *Get(tween);
        if (!data.extras) return;
        Extras& more = *data.extras;
        // The parts still open in the old pass are completed and told before the values go back to
        // the start; without this a Call near the end could be missed. It happens once, however
        // many passes one step skips.
        if (pass > more.pass && data.loopKind != LoopKind::Yoyo) {
            Forward(tween, more, data.seconds);
            if (!Get(tween)) return;
            Backward(more, 0);
        }
        more.pass = pass;
        if (at < more.shown) {
            Backward(more, at);
        } else {
            Forward(tween, more, at);
        }
    }

    // Shows the parts that have begun and are not done, in the order they were added, so the later
    // of two parts on one value wins.
    void Forward(const Tween& tween, Extras& more, float at) {
        more.shown = at;
        for (std::size_t i = 0; i < more.children.size(); i++) {
            // A copy, since a callback may add a part and make the vector move its elements.
            const Extras::Child child = more.children[i];
            if (child.done || child.start > at + hair) continue;
            Data* part = Get(child.tween);
            if (part && IsOrphan(*part)) {
                // Only this part goes, without a call; the rest of the sequence plays on.
                Drop(child.tween, false, false);
                part = nullptr;
            }
            if (!part) {
                more.children[i].done = true;
            } else if (Show(child.tween, at - child.start)) {
                // A finished part is marked but not dropped: a repeat or a way back still needs
                // its start and end. That is why onComplete is told here and not by Drop.
                more.children[i].done = true;
                const std::unique_ptr<Extras>& its = part->extras;
                if (its) Tell(*part, its->onComplete);
            }
            // The callbacks may have ended the whole sequence, and its parts with it.
            if (!Get(tween)) return;
        }
    }

    // Only puts the values back; nobody is called.
    void Backward(Extras& more, float at) {
        more.shown = at;
        // From last to first, so that the earliest part has the last word. If one moves from 0 to
        // 1 and the next from 1 to 5, going back to 0 writes 1 and then 0.
        for (std::size_t i = more.children.size(); i-- > 0;) {
            Extras::Child& child = more.children[i];
            Data* part = Get(child.tween);
            // Parts that have not begun have no start value yet, and those that end before this
            // time keep their end and stay done.
            if (!part || !part->begun || child.end < at || IsOrphan(*part)) continue;
            // A part of duration 0, such as a Call, needs no more than this to fire again.
            child.done = false;
            if (part->motion == Motion::Sequence) {
                if (part->extras)
                    Backward(*part->extras, std::clamp(at - child.start - part->delay, 0.0f, part->seconds));
            } else if (part->seconds > 0) {
                const float place = std::clamp((at - child.start - part->delay) / part->seconds, 0.0f, 1.0f);
                // A Function part does have its function called here, as that is how it sets its
                // value.
                Write(*part, EaseValue(part->ease, place));
            }
        }
    }

    // Where it is now, which is where the tween begins.
    void TakeStart(Data& data) {
        if (data.property) data.from = data.property->read(*data.target);
        if (data.motion == Motion::By) {
            // Turns the offset into an end: from 3 by 2 makes 5. It may happen only once, which
            // `begun` ensures.
            for (std::size_t i = 0; i < 4; i++) data.to[i] += data.from[i];
        }
        if (data.motion != Motion::Shake && data.motion != Motion::ShakeTurn) return;
        // From one side to the other, each time turned a little.
        Extras& more = *data.extras;
        more.shaken = data.from;
        // One point more than there are swings. The first and the last stay zero, so a shake
        // begins and ends at rest.
        more.points.assign(std::size_t(more.swings) + 1, Zero);
        float angle = Chance() * 360;
        for (int i = 1; i < more.swings; i++) {
            angle += 180 + (Chance() * 2 - 1) * more.randomness;
            // Shrinks evenly: with 10 swings the first peak has 0.9 of the strength and the ninth
            // 0.1.
            const float size = more.fadeOut ? 1 - float(i) / float(more.swings) : 1;
            const float turn = glm::radians(angle);
            more.points[i] =
                Vector3(std::cos(turn) * data.to[0], std::sin(turn) * data.to[1], (i % 2 ? 1.0f : -1.0f) * data.to[2]) *
                size;
        }
    }

    static float PunchAt(const Extras& more, float eased) {
        // Odd peaks go out and even ones to the other side, each smaller than the last. With 4
        // swings and elasticity 1 they are 0, 1, -0.75, 0.5, 0. Anything outside the swings is 0,
        // so an overshooting ease does no harm at the ends.
        const auto peak = [&](int i) {
            if (i <= 0 || i >= more.swings) return 0.0f;
            return (i % 2 ? 1 : -more.elasticity) * (1 - float(i - 1) / float(more.swings));
        };
        const float place = eased * float(more.swings);
        const int i = int(place);
        return Lerp(peak(i), peak(i + 1), EaseValue(Ease::InOutSine, place - float(i)));
    }

    static Vector3 ShakeAt(const Extras& more, float eased) {
        const float place = std::clamp(eased, 0.0f, 1.0f) * float(more.swings);
        // At the very end place equals swings; the limit keeps i + 1 on the last point, which is
        // zero.
        const int i = std::min(int(place), more.swings - 1);
        return Lerp(more.points[i], more.points[i + 1], EaseValue(Ease::InOutSine, place - float(i)));
    }

    // Finds the stretch by length and not by number of points, which keeps the pace even. With
    // lengths 0, 2 and 6, half way is 3, so a quarter of the way from the second point to the
    // third.
    static Vector3 PathAt(const Extras& more, float eased) {
        if (eased == 1 || more.points.size() == 1 || more.lengths.back() <= 0) return more.points.back();
        const float along = eased * more.lengths.back();
        // An ease beyond 0 or 1 finds no stretch of its own; the clamp gives it the first or the
        // last one.
        const auto found = std::upper_bound(more.lengths.begin(), more.lengths.end(), along);
        const std::size_t next =
            std::clamp<std::size_t>(std::size_t(found - more.lengths.begin()), 1, more.points.size() - 1);
        const float span = more.lengths[next] - more.lengths[next - 1];
        return span > 0 ? Lerp(more.points[next - 1], more.points[next], (along - more.lengths[next - 1]) / span)
                        : more.points[next];
    }

    // Numbers keep w last, while the constructor takes it first.
    static Quaternion ToRotation(const Numbers& n) { return Quaternion(n[3], n[0], n[1], n[2]); }
    static Numbers FromRotation(Quaternion q) { return {q.x, q.y, q.z, q.w}; }

    // Puts an eased value on the target. An eased value of exactly 1 writes `to` itself where
    // there is one, so no rounding is left at the end.
    static void Write(Data& data, float eased) {
        Object* target = data.target;
        if (data.owned && !target) return;
        Numbers now = data.from;
        switch (data.motion) {
            case Motion::Numbers:
            case Motion::By:
                if (eased == 1) {
                    now = data.to;
                } else {
                    for (std::size_t i = 0; i < 4; i++) now[i] += (data.to[i] - data.from[i]) * eased;
                }
                break;
            case Motion::Turn:
                now =
                    eased == 1 ? data.to : FromRotation(glm::slerp(ToRotation(data.from), ToRotation(data.to), eased));
                break;
            case Motion::Punch:
                for (std::size_t i = 0; i < 4; i++) now[i] += data.to[i] * PunchAt(*data.extras, eased);
                break;
            case Motion::Shake: {
                // Around the place to which somebody else may have moved it meanwhile.
                const Numbers present = data.property->read(*target);
                // Anything but what the last write left counts as a move by somebody else and
                // becomes the new middle: set to 5 while shaken to 0.3, it goes on trembling
                // around 5.
                if (present != data.extras->shaken) data.from = present;
                const Vector3 offset = ShakeAt(*data.extras, eased);
                now = {data.from[0] + offset.x, data.from[1] + offset.y, data.from[2] + offset.z};
                data.extras->shaken = now;
                break;
            }
            case Motion::ShakeTurn:
                // At the end the start rotation is written back untouched.
                if (eased != 1) now = FromRotation(ToRotation(data.from) * FromEuler(ShakeAt(*data.extras, eased)));
                break;
            case Motion::Path: {
                const Vector3 point = PathAt(*data.extras, eased);
                now = {point.x, point.y, point.z};
                break;
            }
            case Motion::Function: {
                const auto& function = data.extras->function;
                // The function may kill its own tween. It is still there when it returns, since
                // the extras wait in `ended`.
                if (function) function(eased);
                // Returns before the write below, as a Function tween has no property.
                return;
            }
            case Motion::Sequence:
                return;
        }
        data.property->write(*target, now);
    }

    std::vector<std::unique_ptr<Data[]>> chunks;
    std::vector<std::uint32_t> vacant;
    // May hold ended tweens until the next step, so look each one up with Get.
    std::vector<Tween> running;  // in the order of their start
    std::vector<std::unique_ptr<Extras>> ended;
    bool anyEnded = false;
    int depth = 0;
    std::uint32_t chance = 1;
};

namespace {

TweenPool& Pool() {
    return TweenPool::The();
}

// The cast is not checked: the properties below may only be used for tweens started on a
// SceneObject.
SceneObject& AsSceneObject(Object& object) {
    return static_cast<SceneObject&>(object);
}
Numbers Pack(Vector3 v) {
    return {v.x, v.y, v.z};
}
Vector3 Unpack(const Numbers& n) {
    return {n[0], n[1], n[2]};
}

constexpr TweenProperty localPosition{
    [](Object& o) { return Pack(AsSceneObject(o).LocalPosition()); },
    [](Object& o, const Numbers& n) { AsSceneObject(o).SetLocalPosition(Unpack(n)); }};
constexpr TweenProperty worldPosition{[](Object& o) { return Pack(AsSceneObject(o).Position()); },
                                      [](Object& o, const Numbers& n) { AsSceneObject(o).SetPosition(Unpack(n)); }};
constexpr TweenProperty localScale{[](Object& o) { return Pack(AsSceneObject(o).LocalScale()); },
                                   [](Object& o, const Numbers& n) { AsSceneObject(o).SetLocalScale(Unpack(n)); }};
constexpr TweenProperty localRotation{
    [](Object& o) {
        const Quaternion q = AsSceneObject(o).LocalRotation();
        return Numbers{q.x, q.y, q.z, q.w};
    },
    [](Object& o, const Numbers& n) { AsSceneObject(o).SetLocalRotation(Quaternion(n[3], n[0], n[1], n[2])); }};
constexpr TweenProperty worldRotation{
    [](Object& o) {
        const Quaternion q = AsSceneObject(o).Rotation();
        return Numbers{q.x, q.y, q.z, q.w};
    },
    [](Object& o, const Numbers& n) { AsSceneObject(o).SetRotation(Quaternion(n[3], n[0], n[1], n[2])); }};

template <int axis>
constexpr TweenProperty localAxis{[](Object& o) { return Numbers{AsSceneObject(o).LocalPosition()[axis]}; },
                                  [](Object& o, const Numbers& n) {
                                      // The position is read anew at each write and one axis
                                      // replaced, so tweens on other axes can run at the same
                                      // time.
                                      Vector3 position = AsSceneObject(o).LocalPosition();
                                      position[axis] = n[0];
                                      AsSceneObject(o).SetLocalPosition(position);
                                  }};
template <int axis>
constexpr TweenProperty worldAxis{[](Object& o) { return Numbers{AsSceneObject(o).Position()[axis]}; },
                                  [](Object& o, const Numbers& n) {
                                      Vector3 position = AsSceneObject(o).Position();
                                      position[axis] = n[0];
                                      AsSceneObject(o).SetPosition(position);
                                  }};

Tween StartMotion(Object* target, Motion motion, const TweenProperty& property, const Numbers& to, float seconds) {
    const Tween tween = Pool().Start(target, true, motion, seconds);
    if (Data* data = Pool().Get(tween)) {
        // Only the address is kept, so a property must outlive its tweens; those here are static.
        data->property = &property;
        data->to = to;
    }
    return tween;
}

Tween Shake(SceneObject* object, Motion motion, const TweenProperty& property, float seconds, Vector3 strength,
            int vibrato, float randomness, bool fadeOut) {
    const Tween tween = StartMotion(object, motion, property, Pack(strength), seconds);
    if (Data* data = Pool().Get(tween)) {
        Extras& more = Pool().ExtrasOf(*data);
        // Fixed at the start from the duration: 10 a second for 0.5 seconds make 5. At least 3
        // leave two peaks between the resting ends.
        more.swings = std::max(3, int(float(vibrato) * seconds));
        more.randomness = randomness;
        more.fadeOut = fadeOut;
        // Evenly timed swings; the default ease would crowd them at the beginning.
        data->ease = Ease::Linear;
    }
    return tween;
}

// The setters go through here: an ended tween is left alone, and the same handle comes back for
// chaining.
template <class F>
Tween Change(const Tween& tween, F&& change) {
    if (Data* data = Pool().Get(tween)) change(*data);
    return tween;
}

// Hands Game::Reset the emptying of the pool, which ends the tweens without a call.
const Game::Reset forgetsTweens([] { Pool().Clear(); });

}  // namespace

Tween Tween::SetEase(Engine::Ease ease) const {
    return Change(*this, [&](Data& data) {
        data.ease = ease;
        // Otherwise a curve set earlier would still win in Show.
        if (data.extras) data.extras->curve = {};
    });
}
Tween Tween::SetEase(const Curve& curve) const {
    return Change(*this, [&](Data& data) { Pool().ExtrasOf(data).curve = curve; });
}
Tween Tween::SetDelay(float seconds) const {
    return Change(*this, [&](Data& data) { data.delay = std::max(seconds, 0.0f); });
}
Tween Tween::SetLoops(int count, LoopKind kind) const {
    return Change(*this, [&](Data& data) {
        data.loops = count;
        data.loopKind = kind;
    });
}
Tween Tween::SetLate() const {
    return Change(*this, [&](Data& data) { data.late = true; });
}
Tween Tween::OnPlay(Action action) const {
    return Change(*this, [&](Data& data) { Pool().ExtrasOf(data).onPlay = std::move(action); });
}
Tween Tween::OnUpdate(Callback<float> action) const {
    return Change(*this, [&](Data& data) { Pool().ExtrasOf(data).onUpdate = std::move(action); });
}
Tween Tween::OnComplete(Action action) const {
    return Change(*this, [&](Data& data) { Pool().ExtrasOf(data).onComplete = std::move(action); });
}
Tween Tween::OnKill(Action action) const {
    return Change(*this, [&](Data& data) { Pool().ExtrasOf(data).onKill = std::move(action); });
}
void Tween::Kill(bool complete) const {
    Pool().Kill(*this, complete);
}
bool Tween::IsActive() const {
    const Data* data = Pool().Get(*this);
    // False as soon as the target is gone, even before a step has dropped the tween.
    return data && (!data->owned || data->target);
}
bool Tween::IsPlaying() const {
    const Data* data = Pool().Get(*this);
    return IsActive() && data->time >= data->delay;
}
float Tween::Duration() const {
    const Data* data = Pool().Get(*this);
    return data ? data->seconds : 0;
}

Sequence StartSequence(Object* owner) {
    // Begins with a length of 0 and grows with its parts; left empty, it ends at the next step.
    return TweenPool::AsSequence(Pool().Start(owner, owner != nullptr, Motion::Sequence, 0));
}
Sequence Sequence::Append(Tween tween) const {
    Pool().Add(*this, tween, false);
    return *this;
}
Sequence Sequence::Join(Tween tween) const {
    Pool().Add(*this, tween, true);
    return *this;
}
Sequence Sequence::Interval(float seconds) const {
    // Leaves lastStart alone: the next Append comes after the gap, but a Join still begins with
    // the part before it.
    Change(*this, [&](Data& data) { data.seconds += std::max(seconds, 0.0f); });
    return *this;
}
Sequence Sequence::Call(Action action) const {
    // A part of duration 0 whose onComplete is the action. Forward tells it when the sequence
    // reaches its place, and again in each repeated pass.
    return Append(Detail::StartFraction(nullptr, false, 0, nullptr).OnComplete(std::move(action)));
}

void KillAll(const Object* target, bool complete) {
    Pool().KillAll(target, complete);
}
void Tweens::Step(bool late) {
    Pool().Step(late);
}
int Tweens::Count() {
    return Pool().Count();
}

Tween Detail::StartTween(Object* target, const TweenProperty& property, const Numbers& to, float seconds) {
    return StartMotion(target, Motion::Numbers, property, to, seconds);
}
Tween Detail::StartFraction(Object* owner, bool owned, float seconds, std::function<void(float)> function) {
    const Tween tween = Pool().Start(owner, owned, Motion::Function, seconds);
    return Change(tween, [&](Data& data) { Pool().ExtrasOf(data).function = std::move(function); });
}

Tween MoveLocal(SceneObject* object, Vector3 to, float seconds) {
    return StartMotion(object, Motion::Numbers, localPosition, Pack(to), seconds);
}
Tween MoveLocalX(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, localAxis<0>, {to}, seconds);
}
Tween MoveLocalY(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, localAxis<1>, {to}, seconds);
}
Tween MoveLocalZ(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, localAxis<2>, {to}, seconds);
}
Tween MoveWorld(SceneObject* object, Vector3 to, float seconds) {
    return StartMotion(object, Motion::Numbers, worldPosition, Pack(to), seconds);
}
Tween MoveWorldX(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, worldAxis<0>, {to}, seconds);
}
Tween MoveWorldY(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, worldAxis<1>, {to}, seconds);
}
Tween MoveWorldZ(SceneObject* object, float to, float seconds) {
    return StartMotion(object, Motion::Numbers, worldAxis<2>, {to}, seconds);
}
Tween MoveBy(SceneObject* object, Vector3 offset, float seconds) {
    return StartMotion(object, Motion::By, localPosition, Pack(offset), seconds);
}

Tween Path(SceneObject* object, std::vector<Vector3> points, float seconds, PathKind kind, int resolution) {
    if (points.empty()) return {};
    // Two points make a straight line either way, so the curve needs at least three.
    if (kind == PathKind::CatmullRom && points.size() > 2) {
        std::vector<Vector3> fine;
        // Beyond the ends a neighbour is mirrored, as the curve needs one on both sides: points 0,
        // 1 and 3 get -1 before them and 5 after.
        const auto at = [&](std::ptrdiff_t i) {
            const auto last = std::ptrdiff_t(points.size()) - 1;
            if (i < 0) return points[0] * 2.0f - points[1];
            if (i > last) return points[last] * 2.0f - points[last - 1];
            return points[i];
        };
        const int parts = std::max(resolution, 1);
        for (std::ptrdiff_t i = 0; i + 1 < std::ptrdiff_t(points.size()); i++) {
            const Vector3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
            // t stops short of 1, because the next stretch begins with that point. Three points
            // with a resolution of 10 become 21, the last one added below.
            for (int part = 0; part < parts; part++) {
                const float t = float(part) / float(parts);
                fine.push_back(0.5f * (b * 2.0f + (c - a) * t + (a * 2.0f - b * 5.0f + c * 4.0f - d) * (t * t) +
                                       (b * 3.0f - a - c * 3.0f + d) * (t * t * t)));
            }
        }
        fine.push_back(points.back());
        points = std::move(fine);
    }
    const Tween tween = StartMotion(object, Motion::Path, worldPosition, {}, seconds);
    return Change(tween, [&](Data& data) {
        Extras& more = Pool().ExtrasOf(data);
        more.points = std::move(points);
        // One length for each point, starting with 0; PathAt relies on both lists having the same
        // size.
        more.lengths.assign(1, 0);
        for (std::size_t i = 1; i < more.points.size(); i++) {
            more.lengths.push_back(more.lengths.back() + Distance(more.points[i - 1], more.points[i]));
        }
    });
}

Tween ScaleTo(SceneObject* object, Vector3 to, float seconds) {
    return StartMotion(object, Motion::Numbers, localScale, Pack(to), seconds);
}
Tween ScaleTo(SceneObject* object, float to, float seconds) {
    return ScaleTo(object, Vector3(to, to, to), seconds);
}
Tween RotateTo(SceneObject* object, Quaternion to, float seconds, bool inWorld) {
    return StartMotion(object, Motion::Turn, inWorld ? worldRotation : localRotation, {to.x, to.y, to.z, to.w},
                       seconds);
}
Tween RotateTo(SceneObject* object, Vector3 euler, float seconds, bool inWorld) {
    // Only the final orientation is kept, not the number of turns: 270 degrees about one axis is
    // reached by turning 90 the other way.
    return RotateTo(object, FromEuler(euler), seconds, inWorld);
}

Tween PunchScale(SceneObject* object, Vector3 punch, float seconds, int vibrato, float elasticity) {
    return Change(StartMotion(object, Motion::Punch, localScale, Pack(punch), seconds), [&](Data& data) {
        Extras& more = Pool().ExtrasOf(data);
        // At least 2 swings, so that there is one peak. Unlike a shake it keeps the default ease,
        // so the swings come quickly at first and then slow down.
        more.swings = std::max(2, int(float(vibrato) * seconds));
        more.elasticity = elasticity;
    });
}
// Swings around the rotation read at the start, so turns made by others meanwhile are overwritten,
// unlike with ShakePosition.
Tween ShakeRotation(SceneObject* object, float seconds, Vector3 strength, int vibrato, float randomness, bool fadeOut) {
    return Shake(object, Motion::ShakeTurn, localRotation, seconds, strength, vibrato, randomness, fadeOut);
}
Tween ShakePosition(SceneObject* object, float seconds, Vector3 strength, int vibrato, float randomness, bool fadeOut) {
    return Shake(object, Motion::Shake, localPosition, seconds, strength, vibrato, randomness, fadeOut);
}

}  // namespace Engine
