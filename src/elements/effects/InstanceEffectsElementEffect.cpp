/*
 * Runs its own effect through the base class and, beside it, starts a copy of each listed effect
 * at the same element.
 */
#include "elements/effects/InstanceEffectsElementEffect.h"

#include "elements/Match3BoardElement.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(InstanceEffectsElementEffect)

void InstanceEffectsElementEffect::Execute(Match3BoardElement* elementPosition, Finished onFinish) {
    BaseDestroyElementEffect::Execute(elementPosition, std::move(onFinish));
    // The caller's callback went to the base call above, and the copies get none, so onFinish does
    // not wait for them.
    if (!effectsToDestroy.empty()) Engine::StartRoutine(this, PlayEffects(elementPosition));
}

Engine::Routine InstanceEffectsElementEffect::PlayEffects(Engine::Ref<Match3BoardElement> elementPosition) {
    for (std::size_t i = 0; i < effectsToDestroy.size(); i++) {
        // There is no wait before the first entry. With a delay of 0 the loop runs through without
        // pausing.
        if (i > 0 && delayBetweenEffects > 0) co_await Engine::Seconds(delayBetweenEffects);
        // Read again on each turn, because the element can disappear during a wait. After that no
        // further copy is started.
        Match3BoardElement* origin = elementPosition.Readable();
        AbstractDestroyElementEffect* effect =
            origin ? InstanceDestructionEffect(effectsToDestroy[i], origin) : nullptr;
        if (!effect) continue;
        effect->Init({});
        effect->affectedRatio = affectedRatio;  // walls keep the reach that the template has
        effect->Execute(origin, {});
    }
}

AbstractDestroyElementEffect* InstanceEffectsElementEffect::InstanceDestructionEffect(
    Engine::SceneObject* effect, Match3BoardElement* elementPosition) {
    // The template is checked before it is copied, so an entry without an effect leaves no stray
    // object in the scene.
    if (!effect || !effect->Get<AbstractDestroyElementEffect>()) return nullptr;
    const Engine::Vector3 position = elementPosition->Host()->Position() + Engine::Vector3(0, 0, -5);
    return Engine::Instantiate(effect, position, Engine::Quaternion(1, 0, 0, 0))->Get<AbstractDestroyElementEffect>();
}

}  // namespace Gemvale::Core::BoardElement::Effect
