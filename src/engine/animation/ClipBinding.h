#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/objects/SceneObject.h"
#include "engine/register/Register.h"

namespace Engine {

// How far a clip has come on one object.
struct ClipCursor {
    float time = 0;
    bool fresh = true;  // what happens at the very start is still to come

    // The stretch of the clip that a frame covers.
    struct Stretch {
        float from = 0;
        float to = 0;
        bool withStart = false;
        bool waits = false;
        bool ended = false;
    };
    Stretch Advance(const Clip& clip, float delta);
};

// A clip's tracks, tied to the members of one object and its children.
class ClipBinding {
public:
    ClipBinding(SceneObject& root, const Clip& clip);

    // Whether every track still has what it moves; else it pays to bind the clip anew.
    bool IsComplete() const;
    // Whether something that it moved has been destroyed since.
    bool HasLosses() const;
    // For a new start: members that are only switched are written again.
    void Restart() const;
    // Writes the pose at this time. With a weight below 1 it is mixed into what is there.
    void Apply(float time, float weight = 1) const;

private:
    enum class What { Position, Rotation, Scale, Active, Member };

    struct Track {
        const ClipTrack* source = nullptr;
        What what = What::Member;
        Ref<SceneObject> object;
        Ref<Component> component;
        const Member* member = nullptr;
        int axis = -1;
        std::vector<std::shared_ptr<void>> values;  // of members that can only be switched
        mutable int shown = -1;
    };

    bool Bind(Track& track, SceneObject& object, std::string_view name) const;
    void Write(const Track& track, const std::array<float, 4>& numbers, int count, float weight) const;

    Ref<Clip> clip;
    std::vector<Track> tracks;
    bool complete = true;
};

// Calls the clip's events in this stretch, in order, on the object's enabled components, for as long as it goes on.
// Called every frame, so what is handed over should fit into a std::function without memory of its own.
void RaiseClipEvents(SceneObject* object, const Clip& clip, const ClipCursor::Stretch& stretch,
                     const std::function<bool()>& goesOn);

}  // namespace Engine
