#pragma once

#include <optional>

#include "characters/animation/InLoopOutAnimation.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Engine {
class ClipState;
class StateMachine;
}  // namespace Engine

// Moves a character or a thing of the map: plays one request, and keeps the latest other one waiting behind it.
//
//     player->Play({.loopAnim = InLoopOutAnimation(clip), .loops = 2}, false, onComplete);
//
// Only the last request of a chain reports that it is complete: one with another behind it ends in silence, and its
// callback is let go. Who has to hear of its end in any case hands over an Assured callback.
class AnimationPlayer : public Engine::Component {
public:
    // What is to be played, how often, and how it takes the place of what plays before.
    struct PlayRequest {
        // What it does to the request that is playing when it comes. No clip that leads in is ever cut.
        enum class InterruptMode {
            Wait,                // nothing
            WaitNextLoopAndOut,  // that one ends its pass, then leads out
            WaitLoopOut,         // that one leads out at once
            Immediate            // that one ends at once
        };
        BOOST_DESCRIBE_NESTED_ENUM(InterruptMode, Wait, WaitNextLoopAndOut, WaitLoopOut, Immediate)
        static constexpr int Endless = -1;

        InLoopOutAnimation loopAnim{};
        InterruptMode interruptMode = InterruptMode::WaitLoopOut;
        int loops = 1;                 // passes of the main clip; 0 counts as 1
        float crossFadeLength = 0.3f;  // seconds, into its first clip
        float speed = 1;

        Engine::Clip* MainClip() const { return loopAnim.LoopClip(); }
        bool IsEndless() const { return loops < 0; }

        BOOST_DESCRIBE_CLASS(PlayRequest, (), (loopAnim, interruptMode, loops, crossFadeLength, speed), (), ())
    };

    // A request that plays or waits, and who hears of its end.
    struct AnimData {
        PlayRequest request;
        Engine::Action onComplete;
    };

    Engine::Event<const PlayRequest&> OnStopPlaying;

    const AnimData* CurrentAnim() const { return currentAnim ? &*currentAnim : nullptr; }
    const AnimData* QueuedAnim() const { return queuedAnim ? &*queuedAnim : nullptr; }

    // An instant request, unless it is endless, shows its last pose and completes inside the call.
    void Play(PlayRequest request, bool instant, Engine::Action onComplete = {});
    // Shows a clip, whatever the requests are doing. None without a clip.
    Engine::ClipState* Play(Engine::Clip* clip, float fadeLength, float normalizedTime, float speed);
    // Forgets all requests; the clip that is shown stays.
    void FinishAllPendingAnimations();

    void OnCreate() override;
    void OnDisable() override { FinishAllPendingAnimations(); }

private:
    void Interrupt(AnimData& next);
    void EnableEvents(bool enable) const;
    Engine::Routine WaitForAnimToFinish();
    Engine::Routine PlayLoop(float fade);
    bool KeepsLooping() const;
    bool IsNext(PlayRequest::InterruptMode mode) const;
    bool IsClipOver() const;

    Engine::Ref<Engine::StateMachine> animator;  // the clips' events are heard beside it
    std::optional<AnimData> currentAnim;         // set for as long as the routine runs
    std::optional<AnimData> queuedAnim;
    int loops = 0;  // passes that the current request is to reach
    Engine::ClipState* animState = nullptr;
    int stops = 0;  // tells the routine that a callback has stopped it

    BOOST_DESCRIBE_CLASS(AnimationPlayer, (Engine::Component), (), (), (animator))
};
