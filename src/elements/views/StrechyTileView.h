#pragma once

#include "elements/View.h"

namespace Gemvale::Core::BoardComponent {

// Stretches when its tile appears, is tapped, falls, lands and is hit.
class StrechyTileView : public View {
public:
    void OnCreate() override;
    void SetupView() override;
    void PlaySpawnAnimation() override;
    void PlayTapAnimation() override;
    void StartMove() override;
    void EndMove() override;
    void Hit(Engine::Object* sourceDestroy, EndCallback endCallback) override;
    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

    virtual void FinishDestruction();

    void OnMoveStartedCallbak(Move* move);
    void OnMoveEndedCallbak(Move* move);
    // Shows a fall after so many seconds.
    Engine::Routine SetTriggerDelayed(float delay);

protected:
    Engine::Ref<Match3BoardElement> ownerElement;
    Engine::Vector3 initialScale{1, 1, 1};

private:
    BOOST_DESCRIBE_CLASS(StrechyTileView, (View), (), (), ())
};

// Something that flies to a tile: it rises, cruises and comes down.
class TravellerEffectView : public StrechyTileView {
public:
    Engine::Ref<Engine::SceneObject> destructionParticle;

    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

    virtual void StartTravel();
    virtual void LoopTravelStart() {}
    virtual void LoopTravelEnd();
    virtual void FinishTravel() {}

private:
    BOOST_DESCRIBE_CLASS(TravellerEffectView, (StrechyTileView), (destructionParticle), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
