#pragma once

#include "content/effects/QP_ObjectiveDestroyerElementEffect.h"
#include "elements/effects/SpawnEffectForTile.h"

// A butterfly that carries a bomb or a rocket and drops it on its first target.
class QP_ObjectiveDropperElementEffect : public QP_ObjectiveDestroyerElementEffect {
public:
    static constexpr const char* TRIGGER_ID_BOMBTILE = "BombTile";
    static constexpr const char* TRIGGER_ID_DIRECTIONAL = "DirectionalDestroyTile";

    std::vector<SpawnEffectForTile> effectsToSpawn;

    void Init(const TileList& tilesList) override;
    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;
    void GetNeighboursElements() override;
    void CombineWithTrigger(Engine::SceneObject* flying) override;

    virtual AbstractDestroyElementEffect* GetEffectForCombo();
    virtual const Engine::SceneObject* SelectEffectToSpawn();

protected:
    bool IsOver() const override { return dropped && QP_ObjectiveDestroyerElementEffect::IsOver(); }

    std::string combineWithTrigger;  // what the butterflies show that they carry
    SpawnEffectForTile effectCandidate;
    TileList affectedTilesList;
    bool wasJoinedAcross = true;  // and not from above or below: its rocket flies the same way

private:
    void Finish();
    Engine::Routine InstanceEffect();
    void Drop();

    bool dropped = false;

    BOOST_DESCRIBE_CLASS(QP_ObjectiveDropperElementEffect, (QP_ObjectiveDestroyerElementEffect), (effectsToSpawn), (),
                         ())
};
