#pragma once

#include "board/level/LevelEndHold.h"
#include "core/Framework.h"
#include "elements/ElementHold.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::BoardElement::Effect {

// Flies to a tile somewhere on the board and destroys it, or drops an effect there.
class TargetTravellerElementEffect : public Engine::Component {
public:
    using Finished = Engine::Callback<TargetTravellerElementEffect*>;

    Engine::Event<TargetTravellerElementEffect*> OnStartTravel;
    Finished OnFinishTravel;  // one only

    Engine::Ref<Match3BoardElement> targetElement;
    Engine::Ref<TravellerEffectView> effectView;
    float takeOffTime = 0.3f;
    float landingTime = 0.3f;
    float delayToDestroy = 0;
    float moveTime = 1;
    float waitToRetrySearch = 4;
    bool destroyTargetWhenFinish = true;
    Engine::Ref<AbstractDestroyElementEffect> dropEffect;

    void OnDestroy() override;

    virtual void Init(bool destroyTarget, AbstractDestroyElementEffect* dropEffect);
    virtual void TravelToTarget(Match3BoardElement* target, Finished finishCallback);
    virtual void SearchAndTravelToTarget(Finished finishCallback);
    virtual Engine::Routine WaitForTarget();
    virtual void StartTravel();
    virtual Engine::Routine TravelToTargetCoroutine();
    virtual void EndMovement();
    virtual Engine::Routine MovementCoroutine(Engine::Action callback);
    virtual void FinishTravel();
    virtual Engine::Routine FinishTravelCoroutine();
    virtual void DropEffect();
    void StartLanding();  // once in a flight

protected:
    Match3BoardElement* GetBestTargetFromWinCondition();
    Match3BoardElement* GetRandomTargetFromWinCondition();
    Match3BoardElement* GetRandomTarget();

private:
    void FlyTo(Match3BoardElement* target);

    bool landingStarted = false;
    LevelEndHold endHold;    // from its start until it has gone
    ElementHold targetHold;  // nobody else may take the target while it is on its way

    BOOST_DESCRIBE_CLASS(TargetTravellerElementEffect, (Engine::Component),
                         (effectView, takeOffTime, landingTime, delayToDestroy, moveTime, waitToRetrySearch,
                          destroyTargetWhenFinish),
                         (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
