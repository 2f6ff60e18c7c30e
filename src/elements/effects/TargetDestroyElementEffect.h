#pragma once

#include "elements/effects/BaseDestroyElementEffect.h"
#include "elements/effects/SpawnEffectForTile.h"

namespace Gemvale::Core::BoardElement::Effect {

// Shakes the cells around it and sends travellers, each of which destroys one tile somewhere.
class TargetDestroyElementEffect : public BaseDestroyElementEffect {
public:
    Engine::Ref<Engine::SceneObject> targetTravellerPrefab;
    Engine::Ref<TargetTravellerElementEffect> targetTraveller;  // the last one sent

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void DestroyAffectedElements() override;

    virtual void InstanceTravellers();

private:
    BOOST_DESCRIBE_CLASS(TargetDestroyElementEffect, (BaseDestroyElementEffect), (targetTravellerPrefab), (), ())
};

// Sends one traveller that drops another effect on its target.
class TargetDropElementEffect : public BaseDestroyElementEffect {
public:
    Engine::Ref<Engine::SceneObject> targetTravellerPrefab;
    Engine::Ref<TargetTravellerElementEffect> targetTraveller;
    std::vector<SpawnEffectForTile> effectsToSpawn;
    SpawnEffectForTile effectCandidate;

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void DestroyAffectedElements() override;

    virtual AbstractDestroyElementEffect* GetEffectForCombo();
    virtual void InstanceTraveller();

private:
    BOOST_DESCRIBE_CLASS(TargetDropElementEffect, (BaseDestroyElementEffect), (targetTravellerPrefab, effectsToSpawn),
                         (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
