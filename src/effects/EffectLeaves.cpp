/*
 * Carries out the single steps of an effect on an object, such as moving, turning, playing a clip
 * or a sound. Each Execute calls onStart first, works from its settings and then passes on the
 * end: at once if the step takes no time, otherwise when a tween completes or a delay is over.
 * Whoever waits for onFinish depends on this, so a new early return has to call it too.
 * FlyWithShadow_EffectNode runs other nodes as its parts, while SetSpeedBased_EffectNode only
 * hands others a ratio.
 */
#include "effects/EffectLeaves.h"

#include "effects/BezierCurveTool.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/tween/Tween.h"
#include "services/GameObjectExtensions2.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PellwynTools.h"
#include "services/sound/SoundManager.h"

// Registers a node together with its nested settings. These get a name without the outer class:
// for Scale it is "Scale_Config".
#define REGISTER_NODE(NAME)           \
    REGISTER_CLASS(NAME##_EffectNode) \
    REGISTER_CLASS(NAME##_EffectNode::NAME##_Config, .As(#NAME "_Config"))

REGISTER_NODE(Animation)
REGISTER_NODE(ChangeLayer)
REGISTER_NODE(ChangeSortingLayer)
REGISTER_NODE(DebugLog)
REGISTER_CLASS(ExecuteAction_EffectNode)
REGISTER_NODE(FlyPath)
REGISTER_NODE(FlyWithShadow)
REGISTER_NODE(InstantiateGO)
REGISTER_NODE(MovePosition)
REGISTER_NODE(MovePositionBetweenLayers)
REGISTER_NODE(PlaySound)
REGISTER_NODE(PunchScale)
REGISTER_NODE(Rotate)
REGISTER_NODE(Scale)
REGISTER_NODE(SetSpeedBased)
REGISTER_NODE(WaitForSeconds)

namespace {

// Size of a shadow relative to the flying object, before the scaling node acts on either.
constexpr float ShadowScale = 0.43f;

}  // namespace

float Animation_EffectNode::Animation_Config::duration() const {
    return animationClip ? animationClip->Length() : 0;
}

void Animation_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    if (config.animationClip) {
        auto* player = effectItem->AddComponent<Engine::ClipPlayer>();
        player->AddClip(config.animationClip, config.animationClip->Name());
        player->Play();
    }
    // The end is timed by the length of the clip and not reported by the player. Without a clip
    // the duration is 0, and onFinish is still passed on.
    MonoBehaviorExtensions::DoAfterSeconds(this, config.duration(), std::move(onFinish));
}

void ChangeLayer_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    GameObjectExtensions2::ChangeLayerRecursively(effectItem, Engine::LayerIndex(config.layer));
    onFinish();
}

void ChangeSortingLayer_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                            Engine::Action onFinish) {
    onStart();
    // The sprites of children are included, so a picture made of several parts moves to the new
    // layer as a whole.
    for (auto* sprite : effectItem->GetAllInChildren<Engine::SpriteRenderer>()) {
        sprite->SetSortingLayer(config.sortingLayer);
    }
    onFinish();
}

void DebugLog_EffectNode::Execute(Engine::SceneObject*, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    Engine::Log::Info(config.logMessage);
    onFinish();
}

void ExecuteAction_EffectNode::Execute(Engine::SceneObject*, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    config.action();
    onFinish();
}

void FlyPath_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    // The curve needs a first goal to lead to. Without one, the error is logged but the flight
    // still counts as finished, so that the rest of the effect can go on.
    if (config.finalPositions.empty()) {
        Engine::Log::Error("A flight has no goal: " + ToText());
        onFinish();
        return;
    }
    // Only the way to the first goal gets Bezier points; further goals are joined to the path as
    // they stand.
    std::vector<Engine::Vector3> path = BezierCurveTool::GetBezierCurvePoints(
        config.curvePoints, effectItem->Position(), config.firstControlPointDistance, config.firstControlPointAngle,
        config.secondControlPointDistance, config.secondControlPointAngle, config.finalPositions.front(),
        config.absoluteFirstControlPointAngle, config.absoluteSecondControlPointAngle);
    path.pop_back();  // the first goal itself
    // With 3 curve points and 2 goals, the curve has 5 points, 4 without its end, and the path 6.
    // Had the end been kept, the first goal would be in the path twice.
    path.insert(path.end(), config.finalPositions.begin(), config.finalPositions.end());
    Engine::Path(effectItem, std::move(path), config.duration, config.pathType, 10)
        .SetEase(config.ease)
        .OnComplete(std::move(onFinish));
}

void FlyWithShadow_EffectNode::Init(EffectsManager* value) {
    EffectNode::Init(value);
    for (const auto& node :
         {rotateEffectNode, scaleEffectNode, moveYEffectNode, specificAnimationEffectNode, flyPathEffectNode}) {
        if (node) node->Init(value);
    }
}

void FlyWithShadow_EffectNode::SetSpeedBased(float ratio) {
    for (const auto& node :
         {rotateEffectNode, scaleEffectNode, moveYEffectNode, specificAnimationEffectNode, flyPathEffectNode}) {
        // All parts get the same ratio, so that turning, scaling and flight can stay in step.
        if (node) node->SetSpeedBased(ratio);
    }
}

void FlyWithShadow_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                       Engine::Action onFinish) {
    onStart();
    // The pivot is what flies. Object and shadow hang on it, so the other parts can act on them
    // during the flight.
    pivot = Engine::NewObject("FlyWithShadow_Pivot");
    // The pivot has to take the object's place before the object is put at its zero point, or the
    // object would jump.
    pivot->SetPosition(effectItem->Position());
    effectItem->SetParent(pivot);
    effectItem->SetLocalPosition(Engine::Zero);
    Engine::SceneObject* shadow = Engine::Instantiate(shadowPrefab, pivot);
    shadow->SetLocalPosition(Engine::Zero);
    // An object of scale 2 gets a shadow of 0.86. The scale has to be read before the scaling node
    // below starts to change it.
    shadow->SetLocalScale(effectItem->Scale() * ShadowScale);
    shadow->SetRotation(effectItem->Rotation());
    GameObjectExtensions2::ChangeLayerRecursively(shadow, effectItem->Layer());
    if (auto* picture = shadow->GetInChildren<Engine::SpriteRenderer>()) picture->SetSprite(config.shadowSprite);
    // These two run once for the object and once for the shadow, so that both turn and scale
    // alike. The empty actions mean that nobody waits for them; as Execute calls its actions
    // unchecked, an empty one must be harmless to call.
    for (const auto& node : {rotateEffectNode, scaleEffectNode}) {
        if (!node) continue;
        node->Execute(effectItem, {}, {});
        node->Execute(shadow, {}, {});
    }
    // These run on the object alone, so the shadow stays on the path while the object moves away
    // from it.
    for (const auto& node : {moveYEffectNode, specificAnimationEffectNode}) {
        if (node) node->Execute(effectItem, {}, {});
    }
    // The flight has to be set, since its end alone ends the whole effect. Parts that take longer
    // are not waited for.
    flyPathEffectNode->Execute(pivot, {},
                               {this, [this, item = Engine::Ref(effectItem), onFinish = std::move(onFinish)] {
                                    // The object must leave the pivot first, or it would be
                                    // destroyed along with it and the shadow.
                                    item->SetParent(nullptr);
                                    Engine::Destroy(pivot);
                                    onFinish();
                                }});
}

// An effect that is called off takes its shadow along.
void FlyWithShadow_EffectNode::OnDestroy() {
    Engine::Destroy(pivot);
}

void InstantiateGO_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                       Engine::Action onFinish) {
    onStart();
    if (config.gameObjectToInstantiate) {
        Engine::SceneObject* parent = config.parent;
        // The effect's own object takes precedence over a parent from the settings. The position
        // set below counts from whichever was chosen.
        if (config.onEffectItem) parent = effectItem;
        Engine::SceneObject* made = Engine::Instantiate(config.gameObjectToInstantiate, parent);
        made->SetLocalPosition(config.localPosition);
    }
    onFinish();
}

void MovePosition_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                      Engine::Action onFinish) {
    onStart();
    Engine::Vector3 target = config.position;
    // An additive position is an offset from where the object is when the step runs: from (1, 2,
    // 0), an offset of (3, 0, 0) leads to (4, 2, 0). It is added in the same space, local or
    // world, in which the tween moves.
    if (config.additiveMove) target += config.localMove ? effectItem->LocalPosition() : effectItem->Position();
    const Engine::Tween move = config.localMove ? Engine::MoveLocal(effectItem, target, config.duration)
                                                : Engine::MoveWorld(effectItem, target, config.duration);
    move.SetEase(config.ease).OnComplete(std::move(onFinish));
}

void MovePositionBetweenLayers_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                                   Engine::Action onFinish) {
    onStart();
    effectItem->SetPosition(PellwynTools::ConvertPositionBetweenLayers(effectItem->Position(), config.currentLayer,
                                                                       config.desiredLayer, config.zDistance));
    onFinish();
}

void PlaySound_EffectNode::Execute(Engine::SceneObject*, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    // Without an id nothing is played. In both cases the step finishes at once and does not wait
    // for the sound to end.
    if (!config.soundId.empty()) SoundManager::Play(config.soundId);
    onFinish();
}

void PunchScale_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    Engine::PunchScale(effectItem, config.punchScale, config.duration, config.vibrato, config.elasticity)
        .OnComplete(std::move(onFinish));
}

void Rotate_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    Engine::Vector3 target = config.toEulerRotation;
    // The angles added must belong to the space in which RotateTo turns, so localRotation decides
    // both.
    if (config.additiveRotation) target += config.localRotation ? effectItem->LocalEuler() : effectItem->Euler();
    Engine::RotateTo(effectItem, target, config.duration, !config.localRotation)
        .SetLoops(config.numLoops, config.loopType)
        .SetEase(config.ease)
        .OnComplete(std::move(onFinish));
}

void Scale_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    // The multiplier works axis by axis on the scale at this moment: (2, 2, 1) on (0.5, 0.5, 1)
    // gives (1, 1, 1).
    const Engine::Vector3 target = config.multiplierScale ? config.toScale * effectItem->Scale() : config.toScale;
    Engine::ScaleTo(effectItem, target, config.duration).SetEase(config.ease).OnComplete(std::move(onFinish));
}

void SetSpeedBased_EffectNode::Execute(Engine::SceneObject* effectItem, Engine::Action onStart,
                                       Engine::Action onFinish) {
    onStart();
    // Only x and y count, so a difference in depth does not change the speed.
    const float distance = glm::length(Engine::Vector2(config.finalPosition) - Engine::Vector2(effectItem->Position()));
    // Without a distance to compare with, all keep their time: divided by nothing, they would never end.
    const float proportional = config.baseDistance > 0 ? distance / config.baseDistance : 1;
    // Smoothing draws the ratio towards 1. A distance of 6 against a base of 3 gives 2, and with a
    // smoothing of 0.5 it becomes 2 + (1 - 2) * 0.5 = 1.5. At 0 the ratio stays as it is, at 1 the
    // distance no longer matters.
    const float ratio = proportional + (1 - proportional) * config.smoothing;
    for (const auto& node : config.objectiveNode) {
        // The nodes are only told the ratio here and not executed; an empty entry in the list is
        // passed over.
        if (node) node->SetSpeedBased(ratio);
    }
    onFinish();
}

void WaitForSeconds_EffectNode::Execute(Engine::SceneObject*, Engine::Action onStart, Engine::Action onFinish) {
    onStart();
    // The delay is started on this node, not on the object, which this step leaves untouched.
    MonoBehaviorExtensions::DoAfterSeconds(this, config.seconds, std::move(onFinish));
}
