#pragma once

#include "elements/View.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::BoardComponent {

// Shows an effect by switching on an object, after a moment.
class StrechyEffectView : public View {
public:
    Engine::Ref<Engine::SceneObject> effect;
    float delayToStartEffect = 0;
    float delayToFinishEffect = 0.5f;

    void OnCreate() override;
    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

    virtual Engine::Routine StartDestruction();

protected:
    Engine::Routine ShowEffect();  // after the delay

private:
    BOOST_DESCRIBE_CLASS(StrechyEffectView, (View), (effect, delayToStartEffect, delayToFinishEffect), (), ())
};

// Rockets along a row or a column.
class LineEffectView : public StrechyEffectView {
public:
    bool isRow = false;

    Engine::Routine StartDestruction() override;

private:
    BOOST_DESCRIBE_CLASS(LineEffectView, (StrechyEffectView), (isRow), (), ())
};

// Rockets along both at once.
class CrossEffectView : public StrechyEffectView {
public:
    Engine::Ref<Engine::StateMachine> v_rocket;
    Engine::Ref<Engine::StateMachine> h_rocket;

    Engine::Routine StartDestruction() override;

private:
    BOOST_DESCRIBE_CLASS(CrossEffectView, (StrechyEffectView), (v_rocket, h_rocket), (), ())
};

// Sends a trail to each tile that the effect has reached. Nobody waits for them.
class ColorTrailEffectView : public View {
public:
    float trailSpeed = 1;
    Engine::Ref<Engine::SceneObject> trailPrefab;

    void SetupView() override;
    void DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) override;

    virtual void InstanceTrails();
    virtual Engine::Routine InstanceTravellersDelayed();
    virtual void InstanceTravellersInmediate();
    virtual void InstanceTrailTo(Match3BoardElement* target);

    void SetTargets(const ElementList& targets);
    // Ends the view when the trails have had their time.
    Engine::Routine FinishEffectView();

protected:
    Engine::Ref<AbstractDestroyElementEffect> effectSource;
    ElementList targetsList;
    float delayBetweenTrails = 0;

private:
    BOOST_DESCRIBE_CLASS(ColorTrailEffectView, (View), (trailSpeed, trailPrefab), (), ())
};

}  // namespace Gemvale::Core::BoardComponent
