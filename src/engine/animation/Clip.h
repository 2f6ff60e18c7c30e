#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Resources.h"
#include "engine/tween/Ease.h"

namespace Engine {

// What one member of one object does while a clip plays.
struct ClipTrack {
    struct Key {
        float time = 0;
        Ease ease = Ease::InOutSine;  // on the way to this key
        std::array<float, 4> numbers{};
        int count = 0;  // of the numbers; 0 for a value that can only be switched
        std::shared_ptr<Json> value;
    };

    std::string path;    // of the child; empty for the player's own object
    std::string member;  // "position", "scale", "alpha", "Image.sprite"
    std::vector<Key> keys;
};

// Calls an operation of the components on the player's object.
struct ClipEvent {
    float time = 0;
    std::string operation;
    std::shared_ptr<Json> argument;
};

// An authored movement: which members of an object and of its children change, and when. See assets/README.md.
class Clip : public Asset {
public:
    float Length() const;
    float FrameRate() const { return frameRate; }
    bool IsLooping() const { return loop; }
    void SetLooping(bool value) { loop = value; }
    const std::vector<ClipTrack>& Tracks() const { return tracks.list; }
    const std::vector<ClipEvent>& Events() const { return events.list; }

    // Lists with a short form of their own in files.
    struct TrackList {
        std::vector<ClipTrack> list;
    };
    struct EventList {
        std::vector<ClipEvent> list;
    };

private:
    float length = 0;  // 0: up to the last key or event
    float frameRate = 60;
    bool loop = false;
    TrackList tracks;
    EventList events;

    BOOST_DESCRIBE_CLASS(Clip, (Asset), (), (), (length, frameRate, loop, tracks, events))
};

namespace Detail {
template <>
struct TypeMaker<Clip::TrackList> : CustomMaker<Clip::TrackList> {};
template <>
struct TypeMaker<Clip::EventList> : CustomMaker<Clip::EventList> {};
template <>
void ReadCustom<Clip::TrackList>(void* value, const Json& json);
template <>
void WriteCustom<Clip::TrackList>(const void* value, Json& json);
template <>
void ReadCustom<Clip::EventList>(void* value, const Json& json);
template <>
void WriteCustom<Clip::EventList>(const void* value, Json& json);
}  // namespace Detail

}  // namespace Engine
