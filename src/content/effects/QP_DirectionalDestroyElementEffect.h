#pragma once

#include "core/UseFramework.h"
#include "elements/effects/CrossDestroyElementEffect.h"
#include "elements/effects/LineDestroyElementEffect.h"

// Rockets that fly from here to both ends of the line and take every tile on their way, one cell a step.
class QP_DirectionalDestroyElementEffect : public LineDestroyElementEffect {
public:
    float executeDelay = 0;

    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;
    Engine::Routine DestroyAffectedElementsDelayed() override;
    Engine::Routine ShockwaveAffectedElementsDelayed() override;
    void SortAffectedElements() override {}  // a cell's index in its line is its place on the board

private:
    Engine::Routine ExecuteLater(Engine::Ref<Match3BoardElement> origin, Finished onFinish);
    int Length() const;
    // The places that the rockets reach in this step, none to two.
    std::vector<int> Reached(int step) const;

    int pendingDestructions = 0;

    BOOST_DESCRIBE_CLASS(QP_DirectionalDestroyElementEffect, (LineDestroyElementEffect), (executeDelay), (), ())
};

// Rockets in all four directions.
class QP_CrossDestroyElementEffect : public CrossDestroyElementEffect {
public:
    float delay = 0;
    float soundDelay = 0;  // the pair that makes it whirls first

    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;

private:
    Engine::Routine ExecuteLater(Engine::Ref<Match3BoardElement> origin, Finished onFinish);
    void ExecuteNow(Match3BoardElement* origin, Finished onFinish);

    BOOST_DESCRIBE_CLASS(QP_CrossDestroyElementEffect, (CrossDestroyElementEffect), (delay, soundDelay), (), ())
};
