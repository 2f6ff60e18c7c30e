#include "effects/EffectsManager.h"

#include "engine/Scene.h"

REGISTER_CLASS(AnimationEffect)
REGISTER_CLASS(EffectsManager)

void AnimationEffect::PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem,
                                          Engine::Action onStart, Engine::Action onStartFinish, Engine::Action onMain,
                                          Engine::Action onMainFinish, Engine::Action onEnd,
                                          Engine::Action onEndFinish) {
    for (const auto& node : {startEffectNode, mainEffectNode, endEffectNode}) {
        if (node) node->Init(owner);
    }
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
    Engine::SceneObject* pivot = PreparePivot(effectItem);
    effectItem->SetParent(pivot);
    effectItem->SetLocalPosition(Engine::Zero);
    effectItem->SetLocalEuler(Engine::Zero);
    effectItem->SetLocalScale(1);
    animationEffect->Host()->SetParent(Host());
    animationEffect->PlayAnimationEffect(
        this, pivot, std::move(onStart), std::move(onStartFinish), std::move(onMain), std::move(onMainFinish),
        std::move(onEnd),
        [this, pivot = Engine::Ref(pivot), effect = Engine::Ref(animationEffect), onEndFinish = std::move(onEndFinish)] {
            onEndFinish();
            DestroyParentPivotEffect(pivot);
            if (effect) Engine::Destroy(effect->Host());
        });
}

void EffectsManager::ExecuteEffectNode(Engine::SceneObject* effectItem, const EffectNode* effectNode,
                                       Engine::Action onStart, Engine::Action onFinish) {
    Engine::SceneObject* pivot = PreparePivot(effectItem);
    Engine::SceneObject* copy = Engine::Instantiate(effectItem, pivot);
    copy->SetLocalPosition(Engine::Zero);
    copy->SetLocalEuler(Engine::Zero);
    copy->SetLocalScale(1);
    EffectNode* node = Engine::Instantiate(effectNode, Host());
    node->Init(this);
    node->Execute(pivot, std::move(onStart),
                  [this, pivot = Engine::Ref(pivot), node = Engine::Ref(node), onFinish = std::move(onFinish)] {
                      onFinish();
                      DestroyParentPivotEffect(pivot);
                      if (node) Engine::Destroy(node->Host());
                  });
}

Engine::SceneObject* EffectsManager::PreparePivot(const Engine::SceneObject* effectItem) {
    Engine::SceneObject* pivot = InstantiateParentPivot();
    pivot->SetPosition(effectItem->Position());
    pivot->SetRotation(effectItem->Rotation());
    pivot->SetLocalScale(effectItem->Scale());
    parentPivotEffects.push_back(pivot);
    return pivot;
}

Engine::SceneObject* EffectsManager::InstantiateParentPivot() {
    return Engine::NewObject("ParentEffectPivot");
}

void EffectsManager::DestroyParentPivotEffect(Engine::SceneObject* parentPivot) {
    std::erase(parentPivotEffects, Engine::Ref(parentPivot));
    Engine::Destroy(parentPivot);
}

void EffectsManager::ResetEffects() {
    for (const auto& pivot : parentPivotEffects) Engine::Destroy(pivot);
    parentPivotEffects.clear();
}

// A late finish would speak to the next level. The effects wait here, the pivots have gone with their scene.
void EffectsManager::HandleOnSceneUnloaded(const std::string&) {
    if (std::erase_if(parentPivotEffects, [](const auto& pivot) { return !pivot; }) == 0) return;
    if (!parentPivotEffects.empty()) return;
    Engine::StopAllRoutines(this);
    for (Engine::SceneObject* effect : std::vector(Host()->Children())) Engine::DestroyNow(effect);
}
