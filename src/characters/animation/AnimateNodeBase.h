#pragma once

#include "characters/animation/AnimationPlayer.h"
#include "sequences/SequenceBaseNode.h"

// Base of the nodes that let something play an animation.
class AnimateNodeBase : public SequenceBaseNode {
public:
    AnimationPlayer::PlayRequest settings;
    bool waitUntilFinish = false;

protected:
    // Whether a replay has to leave its last pose behind.
    virtual bool ShouldPlayInstanly() const = 0;
    // The node also completes when the callback is let go uncalled, as that of an interrupted animation is.
    virtual void Play(bool imm, Engine::Action onComplete) = 0;

    bool Waits() const { return waitUntilFinish && !settings.IsEndless(); }

    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(AnimateNodeBase, (SequenceBaseNode), (settings, waitUntilFinish), (), ())
};
