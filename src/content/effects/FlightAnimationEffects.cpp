#include "content/effects/FlightAnimationEffects.h"

#include "effects/EffectLeaves.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Sprite.h"

REGISTER_CLASS(WinCondition_AnimationEffect)
REGISTER_CLASS(CollectBottle_AnimationEffect)
REGISTER_CLASS(ColorAccumulator_AnimationEffect)

namespace {

// The first step of its kind in a tree, or none.
template <class T>
T* FirstIn(const EffectNode* tree) {
    return tree ? tree->GetInChildren<T>() : nullptr;
}

// A flight bends to the other side when its goal lies below.
void BendForGoal(FlyPath_EffectNode* flight, const Engine::SceneObject* item, Engine::Vector3 goal) {
    if (!flight || !item || goal.y >= item->Position().y) return;
    flight->config.firstControlPointAngle *= -1;
    flight->config.secondControlPointAngle *= -1;
}

}  // namespace

void WinCondition_AnimationEffect::Init(Engine::Vector3 position, Engine::Sprite* shadow, Engine::Clip* clip,
                                        Engine::SceneObject* displayerItem) {
    objectiveDisplayerPosition = position;
    shadowSprite = shadow;
    specificAnimationClip = clip;
    objectiveDisplayerTransform = displayerItem;
}

void WinCondition_AnimationEffect::PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem,
                                                       Engine::Action onStart, Engine::Action onStartFinish,
                                                       Engine::Action onMain, Engine::Action onMainFinish,
                                                       Engine::Action onEnd, Engine::Action onEndFinish) {
    if (auto* shadow = FirstIn<FlyWithShadow_EffectNode>(mainEffectNode)) shadow->config.shadowSprite = shadowSprite;
    auto* flight = FirstIn<FlyPath_EffectNode>(mainEffectNode);
    BendForGoal(flight, effectItem, objectiveDisplayerPosition);
    if (flight) flight->config.finalPositions = {objectiveDisplayerPosition};
    for (auto* node : mainEffectNode->GetAllInChildren<Animation_EffectNode>()) {
        if (node->config.animationClip) continue;
        node->config.animationClip = specificAnimationClip;
        break;
    }
    if (auto* made = FirstIn<InstantiateGO_EffectNode>(mainEffectNode))
        made->config.parent = objectiveDisplayerTransform;
    if (auto* speed = FirstIn<SetSpeedBased_EffectNode>(startEffectNode)) {
        speed->config.finalPosition = objectiveDisplayerPosition;
    }
    const auto onFlight = [flight = Engine::Ref(flight), item = Engine::Ref(effectItem),
                           goal = objectiveDisplayerPosition, onMain = std::move(onMain)] {
        BendForGoal(flight, item, goal);
        onMain();
    };
    AnimationEffect::PlayAnimationEffect(owner, effectItem, std::move(onStart), std::move(onStartFinish), onFlight,
                                         std::move(onMainFinish), std::move(onEnd), std::move(onEndFinish));
}

void CollectBottle_AnimationEffect::PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem,
                                                        Engine::Action onStart, Engine::Action onStartFinish,
                                                        Engine::Action onMain, Engine::Action onMainFinish,
                                                        Engine::Action onEnd, Engine::Action onEndFinish) {
    if (auto* flight = FirstIn<FlyPath_EffectNode>(mainEffectNode)) flight->config.finalPositions = {bottleBoxPosition};
    AnimationEffect::PlayAnimationEffect(owner, effectItem, std::move(onStart), std::move(onStartFinish),
                                         std::move(onMain), std::move(onMainFinish), std::move(onEnd),
                                         std::move(onEndFinish));
}

void ColorAccumulator_AnimationEffect::Init(std::vector<Engine::Vector3> finalPositions, Engine::Sprite* shadow,
                                            Engine::Vector3 firstRotation, Engine::SceneObject* sack) {
    flyFinalPositions = std::move(finalPositions);
    shadowSprite = shadow;
    firstRotationEulerAngles = firstRotation;
    colorAccumulatorTransform = sack;
}

void ColorAccumulator_AnimationEffect::PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem,
                                                           Engine::Action onStart, Engine::Action onStartFinish,
                                                           Engine::Action onMain, Engine::Action onMainFinish,
                                                           Engine::Action onEnd, Engine::Action onEndFinish) {
    if (auto* speed = FirstIn<SetSpeedBased_EffectNode>(startEffectNode); speed && !flyFinalPositions.empty()) {
        speed->config.finalPosition = flyFinalPositions.front();
    }
    if (auto* turn = FirstIn<Rotate_EffectNode>(mainEffectNode))
        turn->config.toEulerRotation = firstRotationEulerAngles;
    if (auto* shadow = FirstIn<FlyWithShadow_EffectNode>(mainEffectNode)) shadow->config.shadowSprite = shadowSprite;
    if (auto* made = FirstIn<InstantiateGO_EffectNode>(mainEffectNode)) made->config.parent = colorAccumulatorTransform;
    if (auto* flight = FirstIn<FlyPath_EffectNode>(mainEffectNode)) flight->config.finalPositions = flyFinalPositions;
    AnimationEffect::PlayAnimationEffect(owner, effectItem, std::move(onStart), std::move(onStartFinish),
                                         std::move(onMain), std::move(onMainFinish), std::move(onEnd),
                                         std::move(onEndFinish));
}
