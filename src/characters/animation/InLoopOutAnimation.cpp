#include "characters/animation/InLoopOutAnimation.h"

REGISTER_CLASS(InLoopOutAnimation)
REGISTER_CLASS(IdleAnimations)

namespace {

Engine::Clip* Cached(Engine::Ref<Engine::Clip>& cache, const AssetBundleAssetReference& reference) {
    if (!cache) cache = LoadReferenced<Engine::Clip>(reference);
    return cache;
}

}  // namespace

Engine::Clip* InLoopOutAnimation::InClip() const {
    return Cached(cachedIn, In);
}

Engine::Clip* InLoopOutAnimation::LoopClip() const {
    return Cached(cachedLoop, Loop);
}

Engine::Clip* InLoopOutAnimation::OutClip() const {
    return Cached(cachedOut, Out);
}

Engine::Clip* IdleAnimations::enteringClip() const {
    return Cached(cachedEnteringClip, Entering);
}

Engine::Clip* IdleAnimations::mainIdleClip() const {
    return Cached(cachedMainIdle, MainIdle);
}

Engine::Clip* IdleAnimations::exitingClip() const {
    return Cached(cachedExitingClip, Exiting);
}

Engine::Clip* IdleAnimations::talkingClip() const {
    return Cached(cachedTalkingClip, Talking);
}

const std::vector<Engine::Ref<Engine::Clip>>& IdleAnimations::idleVarClips() const {
    if (!cachedIdleVarClips) {
        cachedIdleVarClips.emplace();
        for (const auto& reference : IdleVars) cachedIdleVarClips->push_back(LoadReferenced<Engine::Clip>(reference));
    }
    return *cachedIdleVarClips;
}
