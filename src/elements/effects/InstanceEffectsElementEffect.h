#pragma once

#include "elements/effects/BaseDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// Reaches nothing itself, but starts other effects where it stands, one after the other.
class InstanceEffectsElementEffect : public BaseDestroyElementEffect {
public:
    std::vector<Engine::Ref<Engine::SceneObject>> effectsToDestroy;
    float delayBetweenEffects = 0;  // 0: all at once

    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;

    virtual Engine::Routine PlayEffects(Engine::Ref<Match3BoardElement> elementPosition);
    virtual AbstractDestroyElementEffect* InstanceDestructionEffect(Engine::SceneObject* effect,
                                                                    Match3BoardElement* elementPosition);

private:
    BOOST_DESCRIBE_CLASS(InstanceEffectsElementEffect, (BaseDestroyElementEffect),
                         (effectsToDestroy, delayBetweenEffects), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
