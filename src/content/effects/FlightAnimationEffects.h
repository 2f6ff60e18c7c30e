#pragma once

#include <vector>

#include "effects/EffectsManager.h"

namespace Engine {
class Clip;
class Sprite;
}  // namespace Engine

// What has been collected flies to where it counts. Each flight is a copy of its template, whose steps are told here
// where to go.

// To its item in the display of goals.
class WinCondition_AnimationEffect : public AnimationEffect {
public:
    void Init(Engine::Vector3 position, Engine::Sprite* shadow, Engine::Clip* clip, Engine::SceneObject* displayerItem);
    void PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem, Engine::Action onStart,
                             Engine::Action onStartFinish, Engine::Action onMain, Engine::Action onMainFinish,
                             Engine::Action onEnd, Engine::Action onEndFinish) override;

private:
    Engine::Vector3 objectiveDisplayerPosition{0, 0, 0};
    Engine::Ref<Engine::Sprite> shadowSprite;
    Engine::Ref<Engine::Clip> specificAnimationClip;
    Engine::Ref<Engine::SceneObject> objectiveDisplayerTransform;

    BOOST_DESCRIBE_CLASS(WinCondition_AnimationEffect, (AnimationEffect), (), (), ())
};

// A bottle into its box.
class CollectBottle_AnimationEffect : public AnimationEffect {
public:
    void Init(Engine::Vector3 position) { bottleBoxPosition = position; }
    void PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem, Engine::Action onStart,
                             Engine::Action onStartFinish, Engine::Action onMain, Engine::Action onMainFinish,
                             Engine::Action onEnd, Engine::Action onEndFinish) override;

private:
    Engine::Vector3 bottleBoxPosition{0, 0, 0};

    BOOST_DESCRIBE_CLASS(CollectBottle_AnimationEffect, (AnimationEffect), (), (), ())
};

// A tile into the sack.
class ColorAccumulator_AnimationEffect : public AnimationEffect {
public:
    void Init(std::vector<Engine::Vector3> finalPositions, Engine::Sprite* shadow, Engine::Vector3 firstRotation,
              Engine::SceneObject* sack);
    void PlayAnimationEffect(EffectsManager* owner, Engine::SceneObject* effectItem, Engine::Action onStart,
                             Engine::Action onStartFinish, Engine::Action onMain, Engine::Action onMainFinish,
                             Engine::Action onEnd, Engine::Action onEndFinish) override;

private:
    Engine::Ref<Engine::Sprite> shadowSprite;
    std::vector<Engine::Vector3> flyFinalPositions;
    Engine::Vector3 firstRotationEulerAngles{0, 0, 0};
    Engine::Ref<Engine::SceneObject> colorAccumulatorTransform;

    BOOST_DESCRIBE_CLASS(ColorAccumulator_AnimationEffect, (AnimationEffect), (), (), ())
};
