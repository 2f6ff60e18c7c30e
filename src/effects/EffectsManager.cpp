/*
 * Plays effects on a pivot that stands in for the item. PreparePivot puts it at the item's world
 * pose and records it in runs together with the effect's object, the steps then work on the pivot,
 * and the last callback destroys both. A run leaves the list in one of three ways: by finishing,
 * by ResetEffects, or when its scene has taken the pivot away.
 */
#include "effects/EffectsManager.h"

#include <utility>

#include "engine/objects/Scene.h"

REGISTER_CLASS(AnimationEffect)
REGISTER_CLASS(EffectsManager)

void AnimationEffect::PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem,
                                          Engine::Action onStart, Engine::Action onStartFinish, Engine::Action onMain,
                                          Engine::Action onMainFinish, Engine::Action onEnd,
                                          Engine::Action onEndFinish) {
    // All acts get their owner before the first one plays, since list nodes cannot start their
    // routines without it.
    for (const auto& node : {startEffectNode, mainEffectNode, endEffectNode}) {
        if (node) node->Init(owner);
    }
    // Built from the back, as each act needs the next one for its finish. With only a main act the
    // calls still come in full order: onStart, onStartFinish, onMain, onMainFinish, onEnd,
    // onEndFinish.
    const Engine::Action playEnd(this, [this, item = Engine::Ref(effectItem), onMainFinish, onEnd, onEndFinish] {
        onMainFinish();
        if (endEffectNode) {
            endEffectNode->Execute(item, onEnd, onEndFinish);
        } else {
            onEnd();
            onEndFinish();
        }
    });
    const Engine::Action playMain(this, [this, item = Engine::Ref(effectItem), onStartFinish, onMain, playEnd] {
        onStartFinish();
        // Called without a test, so the main act has to be set.
        mainEffectNode->Execute(item, onMain, playEnd);
    });
    if (startEffectNode) {
        startEffectNode->Execute(effectItem, std::move(onStart), playMain);
    } else {
        onStart();
        playMain();
    }
}

void EffectsManager::OnCreate() {
    PersistentSingleton::OnCreate();
    Engine::OnSceneUnloaded.Add(this, &EffectsManager::HandleOnSceneUnloaded);
}

void EffectsManager::ExecuteAnimationEffect(Engine::SceneObject* effectItem, AnimationEffect* animationEffect,
                                            Engine::Action onStart, Engine::Action onStartFinish, Engine::Action onMain,
                                            Engine::Action onMainFinish, Engine::Action onEnd,
                                            Engine::Action onEndFinish) {
    animationEffect->Host()->SetParent(Host());
    // Must come before the item is moved: it reads the item's world pose, which the lines below
    // replace by a neutral one. An item at (3, 2, 0) gets a pivot there and, at local zero, stays
    // where it was.
    Engine::SceneObject* pivot = PreparePivot(effectItem, animationEffect->Host());
    effectItem->SetParent(pivot);
    effectItem->SetLocalPosition(Engine::Zero);
    effectItem->SetLocalEuler(Engine::Zero);
    effectItem->SetLocalScale(1);
    animationEffect->PlayAnimationEffect(this, pivot, std::move(onStart), std::move(onStartFinish), std::move(onMain),
                                         std::move(onMainFinish), std::move(onEnd),
                                         [this, pivot = Engine::Ref(pivot), onEndFinish = std::move(onEndFinish)] {
                                             // The caller hears of the end first, while the pivot
                                             // and the item still exist.
                                             onEndFinish();
                                             DestroyParentPivotEffect(pivot);
                                         });
}

void EffectsManager::ExecuteEffectNode(Engine::SceneObject* effectItem, const EffectNode* effectNode,
                                       Engine::Action onStart, Engine::Action onFinish) {
    // The step is copied because SetSpeedBased changes a config for good; the authored one stays
    // as it was for the next run.
    EffectNode* node = Engine::Instantiate(effectNode, Host());
    Engine::SceneObject* pivot = PreparePivot(effectItem, node->Host());
    Engine::SceneObject* copy = Engine::Instantiate(effectItem, pivot);
    copy->SetLocalPosition(Engine::Zero);
    copy->SetLocalEuler(Engine::Zero);
    copy->SetLocalScale(1);
    node->Init(this);
    node->Execute(pivot, std::move(onStart), [this, pivot = Engine::Ref(pivot), onFinish = std::move(onFinish)] {
        onFinish();
        DestroyParentPivotEffect(pivot);
    });
}

Engine::SceneObject* EffectsManager::PreparePivot(const Engine::SceneObject* effectItem, Engine::SceneObject* effect) {
    Engine::SceneObject* pivot = InstantiateParentPivot();
    pivot->SetPosition(effectItem->Position());
    pivot->SetRotation(effectItem->Rotation());
    // The pivot is given no parent, so the item's world scale can serve as its local one.
    pivot->SetLocalScale(effectItem->Scale());
    runs.push_back({pivot, effect});
    return pivot;
}

Engine::SceneObject* EffectsManager::InstantiateParentPivot() {
    return Engine::NewObject("ParentEffectPivot");
}

void EffectsManager::DestroyParentPivotEffect(Engine::SceneObject* parentPivot) {
    Engine::Destroy(parentPivot);
    // A pivot that is in no run, such as one got straight from InstantiateParentPivot, is
    // destroyed without an effect.
    std::erase_if(runs, [parentPivot](const Run& run) {
        if (run.pivot != parentPivot) return false;
        Engine::Destroy(run.effect);
        return true;
    });
}

void EffectsManager::ResetEffects() {
    // The list is emptied before anything is destroyed, so a change to runs meanwhile cannot
    // disturb this loop. No finish callback is called here.
    for (const Run& run : std::exchange(runs, {})) {
        Engine::Destroy(run.pivot);
        Engine::Destroy(run.effect);
    }
}

std::vector<Engine::Ref<Engine::SceneObject>> EffectsManager::parentPivotEffects() const {
    std::vector<Engine::Ref<Engine::SceneObject>> pivots;
    for (const Run& run : runs) pivots.push_back(run.pivot);
    return pivots;
}

// The pivots have gone with their scene, but the effects wait here: a late finish would speak to the next level.
void EffectsManager::HandleOnSceneUnloaded(const std::string&) {
    std::erase_if(runs, [](const Run& run) {
        // A pivot that is still alive keeps its run going.
        if (run.pivot) return false;
        Engine::DestroyNow(run.effect);
        return true;
    });
}
