#include "elements/views/StrechyTileView.h"

#include "elements/Match3BoardElement.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(StrechyTileView)
REGISTER_CLASS(TravellerEffectView)

void StrechyTileView::OnCreate() {
    View::OnCreate();
    initialScale = Host()->LocalScale();
}

void StrechyTileView::SetupView() {
    ownerElement = dynamic_cast<Match3BoardElement*>(Owner());
}

void StrechyTileView::PlaySpawnAnimation() {
    Host()->SetLocalScale(Engine::Zero);
    Engine::StartSequence(this)
        .Append(Engine::ScaleTo(Host(), initialScale, 0.15f))
        .Append(Engine::PunchScale(Host(), initialScale * 0.35f, 0.2f, 1, 0.5f));
}

void StrechyTileView::PlayTapAnimation() {
    Engine::PunchScale(Host(), Engine::Vector3(-0.1f), 0.2f, 1, 0.5f);
}

void StrechyTileView::StartMove() {
    if (!animator) return;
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
    initialScale = Host()->LocalScale() / 2.0f;
    Engine::ScaleTo(Host(), initialScale, 0.2f).SetEase(Engine::Ease::InBounce);
}

void StrechyTileView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    if (!animator || !useEffect || !Host()->ActiveInHierarchy()) {
        RaiseOnDestroyViewFinished();
        return;
    }
    animator->SetTrigger("destroy");
    Engine::StartRoutine(this, FinishDestruction());
}

Engine::Routine StrechyTileView::FinishDestruction() {
    co_await Engine::Seconds(0.5f);
    RaiseOnDestroyViewFinished();
}

void TravellerEffectView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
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
