#pragma once

#include <map>

#include "core/UseFramework.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/effects/TargetDestroyElementEffect.h"
#include "engine/objects/Routine.h"

// Butterflies. They clear the cells from which they rise, and each flies to a tile that a goal still needs. The effect
// lives until the last one has landed.
class QP_ObjectiveDestroyerElementEffect : public AbstractDestroyElementEffect {
public:
    static constexpr Engine::Vector3 SPAWNER_OFFSET{0, 0, -3};

    float executeDelay = 0;
    float flyDuration = 0.8f;
    bool wcObjective = true;
    float delayBetweenShockwaveAndDestroy = 0.1f;
    float delayBetweenShockwaveLevel1CrossAndCorners = 0.1f;
    float delayBetweenShockwaveLevel2AndShockwaveLevel1 = 0.6f;
    float delayBetweenUnlockAndShockwaveLevel2 = 0.3f;
    float delayToFly = 0.2f;
    Engine::Ref<Engine::SceneObject> hitEffect;     // a burst at the target, shortly before the arrival
    Engine::Ref<Engine::SceneObject> flyingEffect;  // the butterfly

    void OnStart() override;

    void GetAffectedElements() override {}  // only when the effect begins
    Engine::Routine DestroyDelayed() override;
    void ReleaseAffectedElements() override;
    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;

    virtual void GetNeighboursElements();
    virtual void DestroyTile(Match3BoardElement* element);
    virtual void CombineWithTrigger(Engine::SceneObject* flying);

    ::ObjectiveDestroyerController* ObjectiveDestroyerController();
    Match3BoardElement* GetTargetElement();
    DefaultTile* GetTargetTile();
    void GetAffectedTiles();
    Engine::Routine FindObjectiveTiles(int count);
    Engine::Routine DestroyAffectedElements();
    Engine::Routine FlyToObjective(Engine::Action onComplete);
    Engine::Routine DoEffectAction(Engine::Action onFinish);

protected:
    // The whole effect, from the sound with which they rise to the step that ends it.
    Engine::Routine Run(Engine::Ref<Match3BoardElement> origin, Finished onFinish, const char* sound,
                        Engine::Action lastStep);
    virtual bool IsOver() const { return flightsOver; }

    ElementList objectiveTiles;
    std::map<int, BoardPieceList> neigboursByLevel;  // the cells around, by ring
    BoardPieceList startBoardPieces;                 // where the targets stood when they were chosen

private:
    void Fly(Match3BoardElement* target);
    void Land(Match3BoardElement* target, Engine::SceneObject* butterfly);

    Engine::Ref<::ObjectiveDestroyerController> objectiveDestroyer;
    int flying = 0;
    bool flightsOver = false;

    BOOST_DESCRIBE_CLASS(QP_ObjectiveDestroyerElementEffect, (AbstractDestroyElementEffect),
                         (executeDelay, flyDuration, wcObjective, delayBetweenShockwaveAndDestroy,
                          delayBetweenShockwaveLevel1CrossAndCorners, delayBetweenShockwaveLevel2AndShockwaveLevel1,
                          delayBetweenUnlockAndShockwaveLevel2, delayToFly, hitEffect, flyingEffect),
                         (), ())
};

class DestroySecondEffectObjectiveDestroyer : public TargetDestroyElementEffect {
    BOOST_DESCRIBE_CLASS(DestroySecondEffectObjectiveDestroyer, (TargetDestroyElementEffect), (), (), ())
};
