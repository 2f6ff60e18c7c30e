#pragma once

#include "content/views/QP_View.h"
#include "engine/objects/Routine.h"
#include "engine/tween/Curve.h"

// A tile in motion: it pops up, gives way to the finger, stretches while it falls, lands softly and bursts.
class QP_TileView : public QP_View {
public:
    float destroyDuration = 0.3f;
    Engine::Ref<Engine::StateMachine> destroyAnimator;  // hears "Destroy" when the tile bursts
    Engine::Ref<RendererMoveDefinition> rendererMoveDefinition;
    Engine::Ref<Engine::SceneObject> effectInViewParent;
    Engine::Ref<Engine::SceneObject> effectInView;  // moves with the dying tile
    float effectInViewDestroyTime = -1;             // as long as the destruction takes
    Engine::Ref<Engine::SceneObject> matchEffect;   // stays where the tile was
    float matchEffectDestroyTime = 3;

    void OnDestroy() override;
    void OnUpdate() override;
    void SetupView() override;
    void PlayShowAnimation() override;
    void PlaySpawnAnimation() override;
    void PlayTapAnimation() override;
    void StartMove() override;
    void MoveChanged(Engine::Vector3 direction) override;
    void EndMove() override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    // To the display of its goal, when it has been destroyed. It doesn't burst, then.
    bool IsToFly() const { return isToFly; }
    // In its place, when it goes after all without a flight.
    void BurstAsCopy() const;

    virtual void AdvanceStateAnim();
    void GoToIdleState();
    // Shows on the cell behind it that the tile belongs to a goal, or that it has just gone.
    void IlluminateBackground(bool illuminate, bool temporal);
    DefaultTile* Tile() const;

protected:
    // Tells that the tile may go, when its destruction has been seen.
    void EndAfterDestroyDuration(EndCallback endCallback);
    Engine::Vector3 StretchScale(Engine::Vector3 direction) const;
    void AnimateScale(Engine::Vector3 target, float seconds);

    Engine::Ref<Match3BoardElement> ownerElement;
    bool playingShowAnimation = false;
    bool reshuffling = false;
    bool falling = false;
    bool isToFly = false;
    Engine::Vector3 lastDirection{0, 0, 0};
    Engine::Tween fallTween;
    Engine::Tween showTween;

private:
    void PopUp(float delay);
    void HandleOnBoardShuffleStarted();
    void HandleOnBoardShuffleFinished() { reshuffling = false; }
    Engine::Routine TriggerDestroy();

    BOOST_DESCRIBE_CLASS(QP_TileView, (QP_View),
                         (destroyDuration, destroyAnimator, rendererMoveDefinition, effectInViewParent, effectInView,
                          effectInViewDestroyTime, matchEffect, matchEffectDestroyTime, GoToIdleState),
                         (), ())
};

// A plain coloured tile, which tilts when it goes.
class QP_TileView_Normal : public QP_TileView {
public:
    float maxAngle = 15;
    float rotationTime = 0.2f;
    Engine::Curve curve = Engine::Curve::EaseInOut(0, 0, 1, 1);

    void AdvanceStateAnim() override;

private:
    BOOST_DESCRIBE_CLASS(QP_TileView_Normal, (QP_TileView), (maxAngle, rotationTime, curve), (), ())
};

// Shows what lies below an effect a moment after the effect has begun.
class QP_View_PlayEffectDelayed : public View {
public:
    float timeToDelay = 0;

    void OnCreate() override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;

private:
    void ShowChildren(bool shown);
    Engine::Routine ShowLater();

    BOOST_DESCRIBE_CLASS(QP_View_PlayEffectDelayed, (View), (timeToDelay), (), ())
};
