#pragma once

#include <vector>

#include "core/Persistent.h"
#include "effects/EffectNode.h"

// An authored effect in three acts, of which the first and the last may be missing. The game's flights derive from it
// and tell their steps where to go before they play.
class AnimationEffect : public Engine::Component {
public:
    Engine::Ref<EffectNode> startEffectNode;
    Engine::Ref<EffectNode> mainEffectNode;
    Engine::Ref<EffectNode> endEffectNode;

    virtual void PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem, Engine::Action onStart,
                                     Engine::Action onStartFinish, Engine::Action onMain, Engine::Action onMainFinish,
                                     Engine::Action onEnd, Engine::Action onEndFinish);

    BOOST_DESCRIBE_CLASS(AnimationEffect, (Engine::Component), (startEffectNode, mainEffectNode, endEffectNode), (), ())
};

// Plays authored effects on objects. Each run has a pivot of its own, which takes over the object's pose, so that
// effects count from a neutral place. What a scene takes away with it ends without a call.
class EffectsManager : public Gemvale::Core::Utils::PersistentSingleton<EffectsManager> {
public:
    // Takes over both the effect, made by the caller, and the item: they are gone when it has ended.
    void ExecuteAnimationEffect(Engine::SceneObject* effectItem, AnimationEffect* animationEffect,
                                Engine::Action onStart = {}, Engine::Action onStartFinish = {},
                                Engine::Action onMain = {}, Engine::Action onMainFinish = {}, Engine::Action onEnd = {},
                                Engine::Action onEndFinish = {});
    // Plays a copy of the step on a copy of the item.
    void ExecuteEffectNode(Engine::SceneObject* effectItem, const EffectNode* effectNode, Engine::Action onStart = {},
                           Engine::Action onFinish = {});
    Engine::SceneObject* InstantiateParentPivot();
    void DestroyParentPivotEffect(Engine::SceneObject* parentPivot);
    void ResetEffects();

    // Of the effects that run, in the order of their start.
    std::vector<Engine::Ref<Engine::SceneObject>> parentPivotEffects() const;

    void OnCreate() override;

private:
    // An effect that is playing, with what carries it.
    struct Run {
        Engine::Ref<Engine::SceneObject> pivot;
        Engine::Ref<Engine::SceneObject> effect;
    };

    Engine::SceneObject* PreparePivot(const Engine::SceneObject* effectItem, Engine::SceneObject* effect);
    void HandleOnSceneUnloaded(const std::string& name);

    std::vector<Run> runs;

    BOOST_DESCRIBE_CLASS(EffectsManager, (Gemvale::Core::Utils::PersistentSingleton<EffectsManager>), (), (), ())
};
