#pragma once

#include "elements/effects/DestroyByColorElementEffect.h"
#include "elements/effects/SpawnEffectForTile.h"

namespace Gemvale::Core::BoardElement::Effect {

// Clears the colour that the board has most of, and sets off a further effect on each tile that it destroys.
class SpawnByColorElementEffect : public DestroyByColorElementEffect {
public:
    std::vector<SpawnEffectForTile> effectsToSpawn;
    SpawnEffectForTile effectCandidate;  // by the tiles that were joined

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void DestroyAffectedElement(Match3BoardElement* element, bool forceDestroy, bool useEffect,
                                Engine::Action OnDestroyed) override;
    void SetDestroyColor(TileColorType color, bool random) override;

    virtual AbstractDestroyElementEffect* GetEffectForCombo();

private:
    BOOST_DESCRIBE_CLASS(SpawnByColorElementEffect, (DestroyByColorElementEffect), (effectsToSpawn), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
