#pragma once

#include "elements/BoardElementComponent.h"
#include "engine/tween/Tween.h"

namespace Gemvale::Core::BoardComponent {

// How an element looks and what it plays. An element that is destroyed asks its view to show it, and goes only when the
// view says that it has: every view that can be destroyed ends DestroyView with RaiseOnDestroyViewFinished. Routines
// don't run on a view that is switched off, so that one must finish at once.
class View : public BoardElementComponent {
public:
    using EndCallback = Engine::Callback<BoardElementComponent*>;

    static inline Engine::Event<Engine::Object*> OnTileHighlight;
    static inline Engine::Event<Engine::Object*> OnTileHighlightPowerup;

    // Owner, state machine, layer.
    Engine::Event<Engine::Object*, Engine::StateMachine*, int> OnAnimationUpdate;
    Engine::Event<Engine::Object*, Engine::StateMachine*, int> OnAnimationFinished;
    EndCallback OnDestroyViewFinished;  // one only, assigned by LinkEvent

    Engine::Ref<Engine::StateMachine> animator;
    Engine::Tween shockWaveTween;
    bool forceUseEffect = false;

    void OnCreate() override;
    void Init(Engine::Object* element, bool forceInit) override;

    virtual void SetupView() {}
    virtual void LinkEvent(EndCallback endCallback);
    virtual void PlayShowAnimation() {}
    virtual void PlayHideAnimation() {}
    virtual void PlaySpawnAnimation() {}
    virtual void PlayTapAnimation() {}
    virtual void PutBehindMask() {}
    virtual void PutAheadOfMask();
    virtual void StartMove() {}
    virtual void MoveChanged(Engine::Vector3 /*moveDir*/) {}
    virtual void EndMove() {}
    virtual void Hit(Engine::Object* sourceDestroy, EndCallback endCallback);
    virtual void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback);
    virtual void RaiseOnDestroyViewFinished();
    virtual void Hightlight();
    virtual void StopHighlight();
    virtual void HighlightPowerup();
    virtual void AffectedByShockwave(Engine::Vector3 origin);
    virtual void OnAnimationUpdateCallback(Engine::StateMachine* animator, int layerIndex);
    virtual void OnAnimationFinishedCallback(Engine::StateMachine* animator, int layerIndex);

    // The picture by which the display of goals shows this element; none for views without one.
    virtual Engine::Sprite* Thumbnail() const { return nullptr; }

    bool IsViewDestroyed() const { return isViewDestroyed; }

protected:
    bool isViewDestroyed = false;

private:
    BOOST_DESCRIBE_CLASS(View, (BoardElementComponent), (animator, forceUseEffect), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
