/*
 * Plays what a view shows while its element is being destroyed. In the StrechyEffectView family,
 * DestroyView starts the virtual StartDestruction routine, which awaits ShowEffect before it fires
 * animator triggers, while a separate timer reports the end. ColorTrailEffectView gathers its
 * targets from the effect that owns it, sends a trail to each target cell that holds a tile, and
 * reports the end without waiting.
 */
#include "elements/views/EffectViews.h"

#include "elements/Match3BoardPiece.h"
#include "elements/effects/BaseDestroyElementEffect.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(StrechyEffectView)
REGISTER_CLASS(LineEffectView)
REGISTER_CLASS(CrossEffectView)
REGISTER_CLASS(ColorTrailEffectView)

void StrechyEffectView::OnCreate() {
    View::OnCreate();
    if (effect) effect->SetActive(false);
}

void StrechyEffectView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    if (effect && useEffect && Host()->ActiveInHierarchy()) {
        Engine::StartRoutine(this, StartDestruction());
        // Not the routine: that ends when the view is switched off meanwhile.
        Engine::After(this, delayToStartEffect + delayToFinishEffect, [this] { RaiseOnDestroyViewFinished(); });
    } else {
        // With no effect object, no wish for effects or an inactive host there is nothing to play,
        // so the end is reported at once. In the other branch, delays of 0.1 and 0.5 report it
        // after 0.6 seconds.
        RaiseOnDestroyViewFinished();
    }
}

Engine::Routine StrechyEffectView::ShowEffect() {
    co_await Engine::Seconds(delayToStartEffect);
    if (effect) effect->SetActive(true);
}

Engine::Routine StrechyEffectView::StartDestruction() {
    co_await ShowEffect();
    if (animator) animator->SetTrigger("play");
}

Engine::Routine LineEffectView::StartDestruction() {
    co_await ShowEffect();
    if (!animator) co_return;
    // The flag must be set before the trigger, so that it is there when the trigger is acted upon.
    // A column leaves the flag as it stands.
    if (isRow) animator->SetBool("row", true);
    animator->SetTrigger("play");
}

Engine::Routine CrossEffectView::StartDestruction() {
    co_await ShowEffect();
    // The vertical rocket gets false and the horizontal one true; either may be absent without
    // holding up the other.
    for (const auto& [rocket, row] : {std::pair(v_rocket, false), std::pair(h_rocket, true)}) {
        if (!rocket) continue;
        rocket->SetBool("row", row);
        rocket->SetTrigger("play");
    }
}

void ColorTrailEffectView::SetupView() {
    View::SetupView();
    // An owner of another type gives null here. The delay then keeps its value, 0 by default,
    // which sends all trails at once.
    auto* source = dynamic_cast<BaseDestroyElementEffect*>(Owner());
    effectSource = source;
    if (source) delayBetweenTrails = source->delayBetweenDestroyAffectedElements;
}

void ColorTrailEffectView::SetTargets(const ElementList& targets) {
    // Appends, so targets handed over earlier stay, and one that is listed twice gets two trails.
    targetsList.insert(targetsList.end(), targets.begin(), targets.end());
}

void ColorTrailEffectView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    if (useEffect) {
        // Must come before InstanceTrails, which reads targetsList.
        if (effectSource) SetTargets(effectSource->AffectedElements);
        if (animator) animator->SetTrigger("play");
        InstanceTrails();
    }
    RaiseOnDestroyViewFinished();
}

void ColorTrailEffectView::InstanceTrails() {
    if (delayBetweenTrails == 0) {
        InstanceTravellersInmediate();
    } else if (Host()->ActiveInHierarchy()) {
        Engine::StartRoutine(this, InstanceTravellersDelayed());
    }
}

namespace {
bool IsCellWithTile(Match3BoardElement* element) {
    const auto* cell = dynamic_cast<Match3BoardPiece*>(element);
    return cell && cell->Tile();
}
}  // namespace

void ColorTrailEffectView::InstanceTravellersInmediate() {
    for (const auto& target : targetsList) {
        if (IsCellWithTile(target)) InstanceTrailTo(target);
    }
}

Engine::Routine ColorTrailEffectView::InstanceTravellersDelayed() {
    // Goes by index and asks for the size each time, because SetTargets may grow the list while
    // the routine waits, which would invalidate iterators. Skipped cells cost no delay: with 0.1
    // seconds and the targets tile, empty, tile, trails leave at 0 and 0.1.
    for (std::size_t i = 0; i < targetsList.size(); i++) {
        if (!IsCellWithTile(targetsList[i])) continue;
        InstanceTrailTo(targetsList[i]);
        co_await Engine::Seconds(delayBetweenTrails);
    }
}

void ColorTrailEffectView::InstanceTrailTo(Match3BoardElement* target) {
    if (!trailPrefab) return;
    auto* trail = Engine::Instantiate(trailPrefab, Host()->Position(), Engine::Quaternion(1, 0, 0, 0))
                      ->Get<TargetTravellerElementEffect>();
    if (!trail) return;
    trail->Init(false, nullptr);
    trail->TravelToTarget(target, {});
}

Engine::Routine ColorTrailEffectView::FinishEffectView() {
    co_await Engine::Seconds(trailSpeed + 0.1f);
    RaiseOnDestroyViewFinished();
}

}  // namespace Gemvale::Core::BoardComponent
