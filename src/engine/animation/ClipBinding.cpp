/*
 * Ties a clip's tracks to live objects, moves a play position along the clip, writes the pose and
 * calls events. The constructor looks up each track's target once, so that Apply only has to find
 * the keys around a time and write. Advance turns a frame's delta into a stretch of clip time, and
 * RaiseClipEvents takes that stretch to find the events that fall into it. For looping clips the
 * time isn't wrapped in the cursor; Apply and RaiseClipEvents each work out the pass from it.
 */
#include "engine/animation/ClipBinding.h"

#include <nlohmann/json.hpp>

#include "engine/objects/Event.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Engine {

namespace {

using Numbers = std::array<float, 4>;

// A last part such as ".x" or ".a" names one number of the member.
int TakeAxis(std::string_view& name) {
    // "position.y" returns 1 and leaves "position" in name. Both sets of letters share the numbers
    // 0 to 3: 'g' is found at 5, and 5 % 4 is 1. A name with another ending is left whole and
    // gives -1.
    if (name.size() < 3 || name[name.size() - 2] != '.') return -1;
    constexpr std::string_view axes = "xyzwrgba";
    const std::size_t found = axes.find(name.back());
    if (found == std::string_view::npos) return -1;
    name.remove_suffix(2);
    return int(found % 4);
}

// How many numbers a member of this type is made of; 0 when it can only be switched.
int NumbersIn(const TypeInfo& type) {
    switch (type.kind) {
        case Kind::Int32:
        case Kind::Int64:
        case Kind::Float:
        case Kind::Double:
            return 1;
        case Kind::Custom:
            // Custom types are told apart by the address of their type info.
            if (&type == &TypeOf<Vector2>()) return 2;
            if (&type == &TypeOf<Vector3>()) return 3;
            if (&type == &TypeOf<Colour>()) return 4;
            return 0;
        default:
            return 0;
    }
}

Numbers Unpack(const TypeInfo& type, const void* value) {
    Numbers numbers{};
    switch (type.kind) {
        case Kind::Int32:
            numbers[0] = float(*static_cast<const int*>(value));
            break;
        case Kind::Int64:
            numbers[0] = float(*static_cast<const std::int64_t*>(value));
            break;
        case Kind::Double:
            numbers[0] = float(*static_cast<const double*>(value));
            break;
        default:
            // Float, Vector2, Vector3 and Colour are copied as plain floats. The type has to be
            // one for which NumbersIn isn't 0, or its size might not fit into the four numbers.
            std::memcpy(numbers.data(), value, type.size);
            break;
    }
    return numbers;
}

// The reverse of Unpack, under the same condition on the type. Whole-number members get the
// nearest value, so 2.6 is written as 3.
void Pack(const TypeInfo& type, const Numbers& numbers, void* value) {
    switch (type.kind) {
        case Kind::Int32:
            *static_cast<int*>(value) = int(std::lround(numbers[0]));
            break;
        case Kind::Int64:
            *static_cast<std::int64_t*>(value) = std::llround(numbers[0]);
            break;
        case Kind::Double:
            *static_cast<double*>(value) = numbers[0];
            break;
        default:
            std::memcpy(value, numbers.data(), type.size);
            break;
    }
}

// A property does more than its field, so it goes first: "colour" means Colour() and SetColour() where they are listed.
const Member* FindMember(const ClassInfo& type, std::string name) {
    std::string property = name;
    property[0] = char(std::toupper(property[0]));
    const Member* found = type.FindMember(property);
    return found ? found : type.FindMember(name);
}

void* SelfOf(Component* component) {
    // The cast to Object comes before the type is lost: a base can lie at another address than the
    // object it is part of, and a void pointer can't be adjusted later.
    return static_cast<Object*>(component);
}

// Makes a value of the member's type from a key, with references in it loaded by path. It is done
// while binding, so that Apply only hands over a finished value. A null leaves the value as
// create() made it.
std::shared_ptr<void> ReadOnce(const Member& member, const Json& json) {
    const TypeInfo& type = member.type();
    std::shared_ptr<void> value(type.create(), type.destroy);
    ReadOptions options;
    options.reference = [](const std::string& path, const ClassInfo& wanted) { return LoadObject(path, wanted); };
    if (!json.is_null()) ReadValue(value.get(), type, json, options);
    return value;
}

}  // namespace

// Moves the time on and tells which part of the clip was crossed. A clip that doesn't loop stops
// exactly at its end: with a length of 1, a step of 0.2 from 0.9 gives the stretch 0.9 to 1 and
// ended. A looping one runs on past its length and never ends.
ClipCursor::Stretch ClipCursor::Advance(const Clip& clip, float delta) {
    const float length = clip.Length();
    // A looping clip without length has no pass to repeat, so it ends like one that doesn't loop.
    const bool loops = clip.IsLooping() && length > 0;
    Stretch stretch;
    stretch.from = time;
    time += delta;
    if (delta >= 0) {
        // A time below 0 is a delay. Until it has passed nothing is marked as begun, so fresh
        // stays set for the first stretch that really enters the clip. From -0.1 a step of 0.3
        // gives the stretch 0 to 0.2.
        if (time < 0) {
            stretch.waits = true;
            return stretch;
        }
        stretch.from = std::max(stretch.from, 0.0f);
        stretch.ended = !loops && time >= length - 1e-5f;
        if (stretch.ended) time = length;
    } else {
        // The same delay for playing backwards, from a time beyond the end.
        if (time > length && !loops) {
            stretch.waits = true;
            return stretch;
        }
        if (!loops) stretch.from = std::min(stretch.from, length);
        if (time <= 1e-5f && !loops) {
            stretch.ended = true;
            time = 0;
        }
    }
    stretch.to = time;
    // Only the first stretch that doesn't wait includes its own starting point.
    stretch.withStart = std::exchange(fresh, false);
    return stretch;
}

ClipBinding::ClipBinding(SceneObject& root, const Clip& clip) : clip(&clip) {
    tracks.reserve(clip.Tracks().size());
    for (const ClipTrack& source : clip.Tracks()) {
        SceneObject* object = source.path.empty() ? &root : root.Find(source.path);
        if (!object) {
            // A missing child may turn up later, so the binding counts as incomplete and is worth
            // making again. A missing member is only logged below and doesn't count.
            complete = false;
            continue;
        }
        Track track;
        // This points into the clip's own list, so it may be used only while the clip is there.
        // Apply checks that first.
        track.source = &source;
        track.object = object;
        std::string_view name = source.member;
        track.axis = TakeAxis(name);
        // A track whose keys can't be read is logged and left out; the others are bound all the
        // same.
        try {
            if (Bind(track, *object, name)) {
                tracks.push_back(std::move(track));
            } else {
                Log::Error("Clip " + clip.Path() + ": " + object->ToText() + " has no member \"" + source.member +
                           "\"");
            }
        } catch (const std::exception& exception) {
            Log::Error("Clip " + clip.Path() + ": " + source.member + ": " + exception.what());
        }
    }
}

// Finds what a track writes to. The object's own four names come first, then the members of its
// components. Returns false when nothing has that name and throws when the keys don't suit what
// was found.
bool ClipBinding::Bind(Track& track, SceneObject& object, std::string_view name) const {
    if (name == "position")
        track.what = What::Position;
    else if (name == "rotation")
        track.what = What::Rotation;
    else if (name == "scale")
        track.what = What::Scale;
    else if (name == "active")
        track.what = What::Active;
    else {
        std::string_view type;
        // The last dot divides type and member, so a type's full name may contain dots itself.
        if (const std::size_t dot = name.rfind('.'); dot != std::string_view::npos) {
            type = name.substr(0, dot);
            name = name.substr(dot + 1);
        }
        // The first component with such a member wins; a type in the name narrows the choice.
        for (Component* component : object.Components()) {
            const ClassInfo& info = component->Class();
            if (!type.empty() && info.shortName != type && info.name != type) continue;
            track.member = FindMember(info, std::string(name));
            if (!track.member && name == "alpha") {
                // Pictures and texts have theirs in their colour.
                track.member = FindMember(info, "colour");
                // Axis 3 is the colour's fourth number, so Write changes the alpha and keeps the
                // other three.
                if (track.member) track.axis = 3;
            }
            if (!track.member) continue;
            track.component = component;
            break;
        }
        if (!track.member) return false;
        // One value for each key, in the same order, so a key's index also finds its value. That
        // values isn't empty is what marks the track as switched in Apply.
        if (NumbersIn(track.member->type()) == 0) {
            for (const ClipTrack::Key& key : track.source->keys)
                track.values.push_back(ReadOnce(*track.member, *key.value));
        }
    }
    if (track.what == What::Active) return true;
    if (!track.values.empty()) return true;
    for (const ClipTrack::Key& key : track.source->keys) {
        if (key.count == 0) throw std::runtime_error("its keys should be numbers");
    }
    return true;
}

bool ClipBinding::IsComplete() const {
    return complete && clip && !HasLosses();
}

// A component can be destroyed while its object lives on, so a track with a member needs both.
bool ClipBinding::HasLosses() const {
    return std::ranges::any_of(tracks,
                               [](const Track& track) { return !track.object || (track.member && !track.component); });
}

void ClipBinding::Restart() const {
    // No key has the index -1, so the next Apply sees a change and writes even if the same key
    // still holds.
    for (const Track& track : tracks) track.shown = -1;
}

void ClipBinding::Apply(float time, float weight) const {
    if (!clip || weight <= 0) return;
    const float length = clip->Length();
    // With a length of 2, a time of 5 becomes 1 and -0.5 becomes 1.5. A time equal to the length
    // isn't wrapped, so the last key can be seen.
    if (clip->IsLooping() && length > 0 && (time > length || time < 0)) time -= std::floor(time / length) * length;

    for (const Track& track : tracks) {
        if (!track.object || (track.member && !track.component)) continue;
        const auto& keys = track.source->keys;
        // next becomes the first key later than this time. Before the first key its value already
        // holds, and after the last key the last value stays.
        std::size_t next = 0;
        while (next < keys.size() && keys[next].time <= time) next++;
        const ClipTrack::Key& before = keys[next > 0 ? next - 1 : 0];

        if (track.what == What::Active || !track.values.empty()) {
            const int index = next > 0 ? int(next) - 1 : 0;
            // Switched values can't be mixed, so the clip with at least half the weight decides.
            // Leaving before shown is updated means that the value is still written once the
            // weight gets there.
            if (weight < 0.5f) continue;
            if (track.what == What::Active) {
                track.object->SetActive(before.value->is_boolean() ? before.value->get<bool>()
                                                                   : before.numbers[0] != 0);
            } else if (std::exchange(track.shown, index) != index) {
                track.member->Set(SelfOf(track.component), track.values[std::size_t(index)].get());
            }
            continue;
        }

        Numbers numbers = before.numbers;
        if (next > 0 && next < keys.size()) {
            const ClipTrack::Key& after = keys[next];
            // The ease is that of the key ahead. Its time is later than this one and the earlier
            // key's isn't, so the divisor is above 0. Between keys at 1 and 3, a time of 1.5 gives
            // a share of 0.25.
            const float eased = EaseValue(after.ease, (time - before.time) / (after.time - before.time));
            for (std::size_t i = 0; i < 4; i++) numbers[i] = Lerp(before.numbers[i], after.numbers[i], eased);
        }
        Write(track, numbers, before.count, weight);
    }
}

// Mixes the numbers into the target's present value and sets the result. With an axis only that
// number changes, and it comes from numbers[0]; an axis that the target doesn't have changes
// nothing. At a weight of 0.25, a present 4 and a wanted 8 give 5.
void ClipBinding::Write(const Track& track, const Numbers& numbers, int count, float weight) const {
    SceneObject& object = *track.object;
    const auto mix = [&](float* now, int size) {
        if (track.axis >= 0) {
            if (track.axis < size)
                now[track.axis] = weight < 1 ? Lerp(now[track.axis], numbers[0], weight) : numbers[0];
            return;
        }
        for (int i = 0; i < std::min(count, size); i++) {
            const float to = numbers[std::size_t(i)];
            now[i] = weight < 1 ? Lerp(now[i], to, weight) : to;
        }
    };

    switch (track.what) {
        case What::Position: {
            Vector3 position = object.LocalPosition();
            mix(&position.x, 3);
            object.SetLocalPosition(position);
            return;
        }
        case What::Scale: {
            Vector3 scale = object.LocalScale();
            mix(&scale.x, 3);
            object.SetLocalScale(scale);
            return;
        }
        case What::Rotation: {
            // One number turns about z, as pictures do.
            Vector3 euler{0, 0, 0};
            if (track.axis >= 0 || count < 3) {
                // The other two angles are read back, so that they stay as they are.
                euler = object.LocalEuler();
                euler[track.axis >= 0 ? track.axis : 2] = numbers[0];
            } else {
                euler = {numbers[0], numbers[1], numbers[2]};
            }
            const Quaternion to = FromEuler(euler);
            // The mixing is done between rotations, not between angles.
            object.SetLocalRotation(weight < 1 ? glm::slerp(object.LocalRotation(), to, weight) : to);
            return;
        }
        case What::Active:
            return;
        case What::Member:
            break;
    }

    const Member& member = *track.member;
    const TypeInfo& type = member.type();
    Component* component = track.component;
    // Room for the largest numeric member, a Colour. Members that can only be switched never get
    // here, as Apply deals with them.
    alignas(std::max_align_t) std::byte value[sizeof(Numbers)];
    const int size = NumbersIn(type);
    // The present value needn't be read only if all of it is replaced. Three numbers for a Colour
    // aren't enough for that: its alpha has to be kept.
    const bool whole = weight >= 1 && track.axis < 0 && count >= size;
    Numbers now{};
    if (!whole) {
        member.Get(SelfOf(component), value);
        now = Unpack(type, value);
    }
    mix(now.data(), size);
    Pack(type, now, value);
    member.Set(SelfOf(component), value);
}

namespace {

void CallEvent(SceneObject* object, const Clip& clip, const ClipEvent& event) {
    // The loop runs over a list of its own, since an operation may add or remove components.
    // Whether a component is enabled is asked just before its turn, as an earlier call may have
    // changed it.
    const std::vector<Component*> components = object->Components();
    for (Component* component : components) {
        if (!component->IsAlive() || !component->Enabled()) continue;
        const Operation* operation = component->Class().FindOperation(event.operation);
        if (!operation) continue;
        try {
            std::shared_ptr<void> argument;
            // An operation that takes an argument gets one even if the event has none: the value
            // that create() made.
            if (operation->argument) {
                const TypeInfo& type = operation->argument();
                argument = std::shared_ptr<void>(type.create(), type.destroy);
                ReadOptions options;
                options.reference = [](const std::string& path, const ClassInfo& wanted) {
                    return LoadObject(path, wanted);
                };
                if (event.argument) ReadValue(argument.get(), type, *event.argument, options);
            }
            // If a call throws, it is logged and the remaining components still get the event.
            operation->call(SelfOf(component), argument.get(), nullptr);
        } catch (...) {
            Log::Error("Clip " + clip.Path() + ": event " + event.operation);
            LogCurrentException(component);
        }
    }
}

}  // namespace

// A stretch leaves out its starting point and includes its end, so an event on the border of two
// frames is called once: at 1.0 it belongs to 0.9 to 1.0, not to 1.0 to 1.1. The very start has no
// frame before it, so withStart adds it.
void RaiseClipEvents(SceneObject* object, const Clip& clip, const ClipCursor::Stretch& stretch,
                     const std::function<bool()>& goesOn) {
    const auto& events = clip.Events();
    if (events.empty() || stretch.waits) return;
    const float length = clip.Length();
    const bool forward = stretch.to >= stretch.from;
    const bool loops = clip.IsLooping() && length > 0;
    const auto passOf = [&](float time) { return loops ? int(std::floor(time / length)) : 0; };
    const auto falls = [&](float time) {
        if (stretch.withStart && time == stretch.from) return true;
        return forward ? time > stretch.from && time <= stretch.to : time < stretch.from && time >= stretch.to;
    };
    // An event may destroy the object, so this is checked before each further call.
    const Ref<SceneObject> host = object;
    const int step = forward ? 1 : -1;
    // An end is also the next pass's start, so the passes on both sides are looked at.
    const int first = passOf(stretch.from) - (loops && forward ? 1 : 0);
    // Backwards from 1.5 to 1.0 with a length of 1, last is 0, and an event at the end of pass 0
    // is found at 1.0.
    const int last = passOf(stretch.to) - (loops && !forward ? 1 : 0);
    for (int pass = first; forward ? pass <= last : pass >= last; pass += step) {
        // Nothing was played before the first pass. Without this, an event at the clip's end would
        // be called at time 0, as the end of pass -1.
        if (pass < 0 && forward) continue;
        for (std::size_t i = 0; i < events.size(); i++) {
            // Backwards the events are also met in reverse order.
            const ClipEvent& event = events[forward ? i : events.size() - 1 - i];
            if (!falls(float(pass) * length + event.time)) continue;
            if (!host || !goesOn()) return;
            CallEvent(host, clip, event);
        }
    }
}

}  // namespace Engine
