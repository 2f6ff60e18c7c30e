/*
 * Reads a clip's tracks and events from JSON, writes them back and works out how long the clip
 * lasts. Reading leaves keys and events sorted by time, and both Length and the code that plays a
 * clip rely on that order. Malformed input throws with a text that names the trouble.
 */
#include "engine/animation/Clip.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(Clip)

float Clip::Length() const {
    if (length > 0) return length;
    float end = 0;
    for (const ClipTrack& track : tracks.list) {
        // Keys are sorted when read, so the last one is the latest.
        if (!track.keys.empty()) end = std::max(end, track.keys.back().time);
    }
    for (const ClipEvent& event : events.list) end = std::max(end, event.time);
    return end;
}

namespace {

ClipTrack::Key ReadKey(const Json& json, const std::string& track) {
    if (!json.is_array() || json.size() < 2 || json.size() > 3 || !json[0].is_number()) {
        throw std::runtime_error("a key of \"" + track + "\" is not [time, value] or [time, value, ease]");
    }
    ClipTrack::Key key;
    key.time = json[0].get<float>();
    if (json.size() == 3) {
        const auto ease = ParseEnum<Ease>(json[2].get<std::string>());
        if (!ease) throw std::runtime_error("unknown ease " + json[2].dump());
        key.ease = *ease;
    }
    const Json& value = json[1];
    // A value that fits none of these forms, such as true or a plain string, keeps count 0. That
    // is no error here; the binding refuses it only where numbers are needed.
    if (value.is_number()) {
        key.numbers[0] = value.get<float>();
        key.count = 1;
    } else if (value.is_array() && value.size() >= 2 && value.size() <= 4) {
        for (const Json& number : value) key.numbers[std::size_t(key.count++)] = number.get<float>();
    } else if (value.is_string() && value.get<std::string>().starts_with('#')) {
        const Colour colour = Colour::FromHex(value.get<std::string>());
        key.numbers = {colour.r, colour.g, colour.b, colour.a};
        key.count = 4;
    }
    // The value is also kept as it was written: members that can only be switched are read from
    // it, and WriteCustom puts it back in its first form, so "#..." stays a string.
    key.value = std::make_shared<Json>(value);
    return key;
}

}  // namespace

namespace Detail {

template <>
void ReadCustom<Clip::TrackList>(void* value, const Json& json) {
    auto& list = static_cast<Clip::TrackList*>(value)->list;
    list.clear();
    if (!json.is_object()) throw std::runtime_error("tracks are written as {\"child: member\": [keys]}");
    for (const auto& [name, keys] : json.items()) {
        ClipTrack& track = list.emplace_back();
        // "Lid: position" gives the path "Lid" and the member "position"; without a colon the path
        // stays empty and the whole name is the member.
        const std::size_t colon = name.find(':');
        if (colon != std::string::npos) track.path = name.substr(0, colon);
        const std::size_t begin = name.find_first_not_of(' ', colon == std::string::npos ? 0 : colon + 1);
        if (begin == std::string::npos) throw std::runtime_error("\"" + name + "\" names no member");
        track.member = name.substr(begin);
        for (const Json& key : keys) track.keys.push_back(ReadKey(key, name));
        if (track.keys.empty()) throw std::runtime_error("\"" + name + "\" has no keys");
        // One number scales evenly, also beside keys that stretch.
        for (ClipTrack::Key& key : track.keys) {
            // A key of 2 becomes 2, 2, 2 with a count of 3. "scale.x" isn't touched, since there
            // the one number belongs to one axis.
            if (track.member != "scale" || key.count != 1) continue;
            key.numbers[1] = key.numbers[2] = key.numbers[0];
            key.count = 3;
        }
        // Keys of equal time keep their order in the file. The last of them is the one that holds
        // from that time on, which allows a jump.
        std::stable_sort(track.keys.begin(), track.keys.end(),
                         [](const auto& a, const auto& b) { return a.time < b.time; });
    }
}

template <>
void WriteCustom<Clip::TrackList>(const void* value, Json& json) {
    json = Json::object();
    for (const ClipTrack& track : static_cast<const Clip::TrackList*>(value)->list) {
        Json& keys = json[track.path.empty() ? track.member : track.path + ": " + track.member] = Json::array();
        for (const ClipTrack::Key& key : track.keys) keys.push_back({key.time, *key.value, NameOf(key.ease)});
    }
}

template <>
void ReadCustom<Clip::EventList>(void* value, const Json& json) {
    auto& list = static_cast<Clip::EventList*>(value)->list;
    list.clear();
    for (const Json& row : json) {
        if (!row.is_array() || row.size() < 2 || row.size() > 3) {
            throw std::runtime_error("an event is [time, \"Operation\"] or [time, \"Operation\", argument]");
        }
        ClipEvent& event = list.emplace_back();
        event.time = row[0].get<float>();
        event.operation = row[1].get<std::string>();
        // Without a third entry the argument stays null, and WriteCustom then leaves it out again.
        if (row.size() == 3) event.argument = std::make_shared<Json>(row[2]);
    }
    std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
}

template <>
void WriteCustom<Clip::EventList>(const void* value, Json& json) {
    json = Json::array();
    for (const ClipEvent& event : static_cast<const Clip::EventList*>(value)->list) {
        Json row = {event.time, event.operation};
        if (event.argument) row.push_back(*event.argument);
        json.push_back(std::move(row));
    }
}

}  // namespace Detail
}  // namespace Engine
