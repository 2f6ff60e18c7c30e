#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/objects/Component.h"

namespace Engine {

class ClipBinding;
class ClipPlayer;

// One clip of a player, under its name there.
class ClipState {
public:
    const std::string& Name() const { return name; }
    Engine::Clip* Clip() const { return clip; }
    float Length() const;
    bool IsPlaying() const { return playing; }

    // 1 is as authored; a negative speed plays backwards.
    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }
    // In seconds of the clip. Before its start (or beyond its end, when it plays backwards) it waits, which counts as
    // playing. Grows on through the passes of a looping clip. Setting it lets the clip that ended last play on.
    float Time() const { return time; }
    void SetTime(float value);
    // 1 for each completed pass; rests at exactly 1 after a clip that doesn't loop.
    float NormalizedTime() const;
    void SetNormalizedTime(float value) { SetTime(value * Length()); }

private:
    friend class ClipPlayer;

    ClipPlayer* player = nullptr;
    std::string name;
    Ref<Engine::Clip> clip;
    float speed = 1;
    float time = 0;
    float weight = 1;  // 0 to 1 while it is faded in
    float fade = 0;    // weight per second
    bool playing = false;
    bool atRest = true;  // the next start begins at the clip's own start
    bool fresh = true;   // events at the very start are still to come
    std::shared_ptr<ClipBinding> binding;
};

// Plays authored clips by name on its object and the children. Deactivation stops it; the last pose stays.
class ClipPlayer : public Component {
public:
    // Replaces an earlier clip of the same name.
    ClipState* AddClip(Clip* clip, std::string_view name);
    ClipState* State(std::string_view name) const;  // or none
    std::vector<ClipState*> States() const;         // in order of adding

    // Stops what plays and starts this clip, unless it plays already. False when it is unknown or
    // the player is switched off.
    bool Play(std::string_view name);
    bool Play();  // the first clip
    // Starts it from its beginning while what plays fades away.
    ClipState* CrossFade(std::string_view name, float seconds);
    void Stop();
    void Stop(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    // Looks for the objects that its clips name anew, and poses them: after children have been exchanged.
    void Rebind();

    bool PlaysAutomatically() const { return playAutomatically; }
    void SetPlaysAutomatically(bool value) { playAutomatically = value; }

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

    // One frame of all players, after the tweens.
    static void StepAll();

private:
    friend class ClipState;

    void Prepare() const;
    void Run(ClipState& state);
    bool HasWork() const;
    void Start(ClipState& state);
    void Halt(ClipState& state);
    void Step(float delta);
    void Show(ClipState& state);

    std::vector<Ref<Clip>> clips;  // authored; each plays under its own name
    bool playAutomatically = true;
    mutable std::vector<std::unique_ptr<ClipState>> states;
    // What makes the pose, the latest last. A clip that has ended stays, so that the next can fade in over it.
    std::vector<ClipState*> shown;
    ClipState echo;  // of a clip that fades in over itself
    std::vector<ClipState*> stepping;
    mutable bool prepared = false;
    bool listed = false;
    bool unseen = false;  // something was started since the last frame's step

    BOOST_DESCRIBE_CLASS(ClipPlayer, (Component), (), (), (clips, playAutomatically))
};

}  // namespace Engine
