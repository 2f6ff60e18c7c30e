/*
 * Animates a tile by scaling its host and by firing triggers on its animator. OnCreate stores the
 * scale to which the spawn animation grows, and Hit replaces it with a smaller one. DestroyView
 * either reports the end at once or fires a trigger and leaves the report to FinishDestruction.
 * TravellerEffectView adds a particle object and the triggers for rising and coming down.
 */
#include "elements/views/StrechyTileView.h"

#include "core/Debug.h"
#include "elements/Match3BoardElement.h"
#include "elements/Move.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(StrechyTileView)
REGISTER_CLASS(TravellerEffectView)

void StrechyTileView::OnCreate() {
    View::OnCreate();
    // Must be read before PlaySpawnAnimation sets the scale to zero, or the tile would grow to
    // nothing.
    initialScale = Host()->LocalScale();
}

void StrechyTileView::SetupView() {
    ownerElement = dynamic_cast<Match3BoardElement*>(Owner());
}

void StrechyTileView::PlaySpawnAnimation() {
    Host()->SetLocalScale(Engine::Zero);
    // Grows for 0.15 seconds, then punches by 35 percent for 0.2, so the whole takes 0.35 seconds.
    Engine::StartSequence(this)
        .Append(Engine::ScaleTo(Host(), initialScale, 0.15f))
        .Append(Engine::PunchScale(Host(), initialScale * 0.35f, 0.2f, 1, 0.5f));
}

void StrechyTileView::PlayTapAnimation() {
    Engine::PunchScale(Host(), Engine::Vector3(-0.1f), 0.2f, 1, 0.5f);
}

void StrechyTileView::StartMove() {
    if (!animator) return;
    // Clears the opposite trigger first, so that a landing still pending can't interrupt the new
    // fall; EndMove does the reverse.
    animator->ResetTrigger("stopfall");
    animator->SetTrigger("fall");
}

void StrechyTileView::EndMove() {
    if (!animator) return;
    animator->ResetTrigger("fall");
    animator->SetTrigger("stopfall");
}

void StrechyTileView::Hit(Engine::Object* sourceDestroy, EndCallback endCallback) {
    View::Hit(sourceDestroy, std::move(endCallback));
    // Halves the present scale and keeps the result as the new target: 1 becomes 0.5 and, if the
    // tween has ended by the next hit, then 0.25. A later spawn animation grows only to this size.
    initialScale = Host()->LocalScale() / 2.0f;
    Engine::ScaleTo(Host(), initialScale, 0.2f).SetEase(Engine::Ease::InBounce);
}

void StrechyTileView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    // Nothing could be seen in these cases, so the end is reported now instead of after the timer.
    if (!animator || !useEffect || !Host()->ActiveInHierarchy()) {
        RaiseOnDestroyViewFinished();
        return;
    }
    animator->SetTrigger("destroy");
    FinishDestruction();
}

// A timer, not a routine: the tile must also go when its view is switched off meanwhile.
void StrechyTileView::FinishDestruction() {
    // The half second is fixed and doesn't follow the animation's length. An override has to see
    // to RaiseOnDestroyViewFinished itself, since DestroyView leaves it to this method.
    Engine::After(this, 0.5f, [this] { RaiseOnDestroyViewFinished(); });
}

void StrechyTileView::OnMoveStartedCallbak(Move* move) {
    if (animator) animator->SetTrigger("fall");
    Debug::Log("Starting move for ", move->Owner());
}

void StrechyTileView::OnMoveEndedCallbak(Move*) {
    if (animator) animator->SetTrigger("stopfall");
}

Engine::Routine StrechyTileView::SetTriggerDelayed(float delay) {
    co_await Engine::Seconds(delay);
    if (animator) animator->SetTrigger("fall");
}

void TravellerEffectView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    // Switched on before the base call, which may report the end immediately. It shows even when
    // useEffect is false.
    if (destructionParticle) destructionParticle->SetActive(true);
    StrechyTileView::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
}

void TravellerEffectView::StartTravel() {
    if (animator) animator->SetTrigger("up");
}

void TravellerEffectView::LoopTravelEnd() {
    if (animator) animator->SetTrigger("down");
}

}  // namespace Gemvale::Core::BoardComponent
