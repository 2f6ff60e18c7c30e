/*
 * Runs the branches of an effect tree. A list hands the manager and the speed ratio down to its
 * children; a sequence or parallel starts a routine that executes them and then polls a flag or
 * counter which their onFinish changes. Init must come before Execute, because without an owner no
 * routine starts and onFinish is not called.
 */
#include "effects/EffectNode.h"

#include <memory>

#include "effects/EffectsManager.h"

REGISTER_CLASS(EffectNode)
REGISTER_CLASS(EffectListNode)
REGISTER_CLASS(SequenceNode)
REGISTER_CLASS(ParallelNode)

void EffectNode::Init(EffectsManager* value) {
    owner = value;
}

void EffectListNode::Init(EffectsManager* value) {
    EffectNode::Init(value);
    // Children switched off at this moment get no owner, so switch them as wanted before Init.
    for (const auto& child : ActiveChildren()) child->Init(value);
}

void EffectListNode::SetSpeedBased(float ratio) {
    // Unlike Init, this reaches children that are switched off too.
    for (const auto& child : childrenEffects) {
        if (child) child->SetSpeedBased(ratio);
    }
}

std::vector<Engine::Ref<EffectNode>> EffectListNode::ActiveChildren() const {
    std::vector<Engine::Ref<EffectNode>> active;
    for (const auto& child : childrenEffects) {
        if (child && child->Host()->ActiveSelf()) active.push_back(child);
    }
    return active;
}

// Both run on the manager, which outlives the tree: when a scene has taken the tree away, they end without a call.

void SequenceNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    if (owner) Engine::StartRoutine(owner, Run(this, effectItem, std::move(onFinish)));
}

Engine::Routine SequenceNode::Run(Engine::Ref<SequenceNode> self, Engine::Ref<Engine::SceneObject> effectItem,
                                  Engine::Action onFinish) {
    for (std::size_t i = 0; self && i < self->childrenEffects.size(); i++) {
        const Engine::Ref<EffectNode> child = self->childrenEffects[i];
        // Checked when the child's turn comes, so an earlier step can still switch it on or off.
        if (!child || !child->Host()->ActiveSelf()) continue;
        const auto finished = std::make_shared<bool>(false);
        child->Execute(effectItem, {}, [finished] { *finished = true; });
        co_await Engine::Until([self, finished] { return *finished || !self; });
    }
    if (self) onFinish();
}

void ParallelNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    if (owner) Engine::StartRoutine(owner, Run(this, effectItem, std::move(onFinish)));
}

Engine::Routine ParallelNode::Run(Engine::Ref<ParallelNode> self, Engine::Ref<Engine::SceneObject> effectItem,
                                  Engine::Action onFinish) {
    // Tested only after the loop, so an early 0 ends nothing: if the first of three finishes at
    // once, the count goes 1, 0, 1, 2, and two are awaited.
    const auto running = std::make_shared<int>(0);
    for (const auto& child : self->ActiveChildren()) {
        ++*running;
        child->Execute(effectItem, {}, [running] { --*running; });
    }
    co_await Engine::Until([self, running] { return *running <= 0 || !self; });
    if (self) onFinish();
}
