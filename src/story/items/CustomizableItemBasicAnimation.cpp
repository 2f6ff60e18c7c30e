/*
 * Grows the parts of a model in turn and returns the length of the whole, so that a caller can
 * wait for it. PlayBuildAnimation picks the parts and hands PopIn a growing start delay; PopIn
 * shrinks its part at once, queues the tweens and has ShowEffect called between them.
 */
#include "story/items/CustomizableItemBasicAnimation.h"

#include "engine/system/Log.h"
#include "engine/tween/Tween.h"
#include "services/GameObjectExtensions2.h"

REGISTER_CLASS(CustomizableItemBasicAnimation)

float CustomizableItemBasicAnimation::PlayBuildAnimation() {
    auto parts = pivots;
    if (parts.empty()) {
        if (!pivot) pivot = Host()->Find("pivot");
        if (pivot && pivot->ChildCount() > 0) parts.emplace_back(pivot->Child(0));
    }
    float delay = 0;
    float duration = 0;
    for (const auto& part : parts) {
        if (!part) {
            Engine::Log::Error("Unassigned pivot found on " + Name());
            duration = 0;
            continue;
        }
        // The last part ends last, so its value is the total. With speed 1, three parts and a
        // pivotsDelay of 0.2, that is 0.4 + 0.3 + 0.2 + 0.2 = 1.1 seconds.
        duration = PopIn(part, delay);
        delay += pivotsDelay;
    }
    return duration;
}

// Gives when it comes to rest.
float CustomizableItemBasicAnimation::PopIn(Engine::SceneObject* part, float delay) {
    // Parts that are authored mirrored or smaller stay so.
    const Engine::Vector3 rest = part->LocalScale();
    const auto scaled = [&](float amount) { return rest * (1.0f + scaleDirections * amount); };
    const auto scaleTo = [&](float amount, float seconds) {
        return Engine::ScaleTo(part, scaled(amount), seconds).SetEase(Engine::Ease::InOutSine);
    };
    // Shrunk before the wait begins, or the part would stand there in full until its turn.
    part->SetLocalScale(scaled(-1));
    return Engine::StartSequence(part)
        .Interval(delay)
        .Append(scaleTo(0.1f, 0.3f / speed))
        .Call({this, [this, part] { ShowEffect(part); }})
        .Append(scaleTo(-0.04f, 0.2f / speed))
        .Append(scaleTo(0, 0.2f))
        .Duration();
}

void CustomizableItemBasicAnimation::ShowEffect(const Engine::SceneObject* part) const {
    if (!buildEffect) return;
    // A sibling of the part, so that the part's changing scale doesn't distort it.
    Engine::SceneObject* effect = Engine::Instantiate(buildEffect, part->Parent());
    effect->SetLocalPosition(part->LocalPosition());
    effect->SetRotation(buildEffect->Rotation());  // below a card as on the ground
    effect->SetLocalScale(scaleBuildEffect);
}
