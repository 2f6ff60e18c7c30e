#pragma once

#include "content/effects/FlightAnimationEffects.h"
#include "content/views/QP_TileView.h"

// A box for wine bottles: closed until it is its turn, then each bottle that arrives takes one of its places.
class QP_TileWineBoxRenderer : public QP_TileView {
public:
    static constexpr int MAX_LAYERS = 4;

    std::vector<Engine::Ref<Engine::SceneObject>> bottles;  // a bottle lands on the "Pivot" of each
    Engine::Ref<Engine::StateMachine> rendererAnimator;
    Engine::Ref<Engine::SceneObject> addBottleParticlesPrefab;
    Engine::Ref<Engine::SceneObject> coverClose;  // a template may give it; the box does without
    float punchEffect = 0.1f;
    float showNewBottleDelay = 0.1f;
    float addBottleAnimationDuration = 0.6f;
    float showParticlesDelay = 0.5f;
    Engine::Ref<CollectBottle_AnimationEffect> collectBottleAnimationEffect;

    void Open(int initialLayers);
    void SetInitialLayers(int layers);
    int CurrentBottlePosition() const { return MAX_LAYERS - currentLayers; }
    // None when the box has no place left.
    Engine::SceneObject* NextBottlePivot() const;
    void AddBottleAnimation(DefaultTile* bottle, Engine::Action onDone);

private:
    void ShowParticles(Engine::SceneObject* pivot);
    void HandleOnBottleArrived(Engine::SceneObject* flown, Engine::SceneObject* pivot, Engine::Action onDone);

    bool isOpen = false;
    int currentLayers = 0;  // bottles that are still missing, also those on their way
    Engine::Tween punch;

    BOOST_DESCRIBE_CLASS(QP_TileWineBoxRenderer, (QP_TileView),
                         (coverClose, bottles, rendererAnimator, addBottleParticlesPrefab, punchEffect,
                          showNewBottleDelay, addBottleAnimationDuration, showParticlesDelay,
                          collectBottleAnimationEffect),
                         (), (isOpen, currentLayers))
};

class QP_TileWineBottleRenderer : public QP_TileView {
public:
    Engine::Ref<Engine::StateMachine> rendererAnimator;  // hears "Destroy" when the bottle leaves for its box
    float flyAnimationTime = 1;
    float middlePoint = 0.5f;
    Engine::Vector2 upRandom{-1, 1};
    Engine::Curve flyMovementEase = Engine::Curve::EaseInOut(0, 0, 1, 1);

    void LeaveForBox();
    // Straight there, without the box's own effect.
    void FlyToBox(Engine::Vector3 destination, Engine::Action onDone);

private:
    BOOST_DESCRIBE_CLASS(QP_TileWineBottleRenderer, (QP_TileView),
                         (rendererAnimator, flyAnimationTime, middlePoint, upRandom, flyMovementEase), (), ())
};
