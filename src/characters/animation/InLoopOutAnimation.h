#pragma once

#include <optional>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/register/Register.h"
#include "services/bundles/BundleAssets.h"

// A movement in three clips: one that leads in, the main one, which may be repeated, and one that leads out. Each may
// be missing.
class InLoopOutAnimation {
public:
    InLoopOutAnimation() = default;
    InLoopOutAnimation(AssetBundleAssetReference in, AssetBundleAssetReference loop, AssetBundleAssetReference out)
        : In(std::move(in)), Loop(std::move(loop)), Out(std::move(out)) {}
    InLoopOutAnimation(Engine::Clip* in, Engine::Clip* loop, Engine::Clip* out)
        : cachedIn(in), cachedLoop(loop), cachedOut(out) {}
    explicit InLoopOutAnimation(Engine::Clip* loop) : cachedLoop(loop) {}

    AssetBundleAssetReference In;
    AssetBundleAssetReference Loop;
    AssetBundleAssetReference Out;

    Engine::Clip* InClip() const;
    Engine::Clip* LoopClip() const;
    Engine::Clip* OutClip() const;

private:
    mutable Engine::Ref<Engine::Clip> cachedIn;
    mutable Engine::Ref<Engine::Clip> cachedLoop;
    mutable Engine::Ref<Engine::Clip> cachedOut;

    BOOST_DESCRIBE_CLASS(InLoopOutAnimation, (), (In, Loop, Out), (), ())
};

// One way of doing nothing, such as standing or sitting.
class IdleAnimations {
public:
    AssetBundleAssetReference Entering;
    AssetBundleAssetReference MainIdle;
    AssetBundleAssetReference Exiting;
    std::vector<AssetBundleAssetReference> IdleVars;  // small breaks from the main clip
    AssetBundleAssetReference Talking;

    Engine::Clip* enteringClip() const;
    Engine::Clip* mainIdleClip() const;
    Engine::Clip* exitingClip() const;
    const std::vector<Engine::Ref<Engine::Clip>>& idleVarClips() const;
    Engine::Clip* talkingClip() const;

    void SetMainIdleClip(Engine::Clip* clip) { cachedMainIdle = clip; }
    void SetIdleVarClips(std::vector<Engine::Ref<Engine::Clip>> clips) { cachedIdleVarClips = std::move(clips); }

private:
    mutable Engine::Ref<Engine::Clip> cachedEnteringClip;
    mutable Engine::Ref<Engine::Clip> cachedMainIdle;
    mutable std::optional<std::vector<Engine::Ref<Engine::Clip>>> cachedIdleVarClips;
    mutable Engine::Ref<Engine::Clip> cachedExitingClip;
    mutable Engine::Ref<Engine::Clip> cachedTalkingClip;

    BOOST_DESCRIBE_CLASS(IdleAnimations, (), (Entering, MainIdle, Exiting, IdleVars, Talking), (), ())
};
