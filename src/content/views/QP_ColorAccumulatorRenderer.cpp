#include "content/views/QP_ColorAccumulatorRenderer.h"

#include <algorithm>

#include "content/tiles/QP_ColorAccumulatorTile.h"
#include "effects/PhysicsComponent.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/WorldText.h"
#include "engine/objects/Scene.h"
#include "matching/rules/MatchRuleComboBase.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_ColorAccumulatorRenderer)
REGISTER_CLASS(QP_ColorAccumulatorRenderer::Colors, .As("QP_ColorAccumulatorRenderer+Colors"))
REGISTER_CLASS(QP_ColorAccumulatorRenderer::BagElements, .As("QP_ColorAccumulatorRenderer+BagElements"))

using Engine::Vector3;

namespace {

constexpr float TiltOnTheWay = 30;
constexpr Vector3 AboveMouth{0, 0.1f, -3};
constexpr Vector3 InMouth{0, -0.1f, -3};
constexpr float SignLifeTime = 2;

}  // namespace

void QP_ColorAccumulatorRenderer::OnEnable() {
    ActivateColorAccumulator();
}

void QP_ColorAccumulatorRenderer::SetupView() {
    QP_TileView::SetupView();
    myAccumulator = ownerElement ? Engine::As<QP_ColorAccumulatorTile>(ownerElement) : nullptr;
    if (debugCounter && myAccumulator) debugCounter->SetText(std::to_string(myAccumulator->Health()));
    if (sign) sign->SetActive(false);
    for (const BagElements& group : allElementsInBag) {
        for (const auto& place : group.bagItems) {
            if (auto* marker = place ? place->Get<Engine::SpriteRenderer>() : nullptr) Engine::Destroy(marker);
        }
    }
}

int QP_ColorAccumulatorRenderer::Places() const {
    int count = 0;
    for (const BagElements& group : allElementsInBag) count += int(group.bagItems.size());
    return count;
}

void QP_ColorAccumulatorRenderer::ActivateColorAccumulator() {
    if (active && colorAccumDestroyAnimator && colorAccumDestroyAnimator->ActiveAndEnabled())
        colorAccumDestroyAnimator->SetTrigger("Activate");
}

void QP_ColorAccumulatorRenderer::AssignColor(TileColorType color) {
    active = true;
    ActivateColorAccumulator();
    const auto found =
        std::find_if(allColors.begin(), allColors.end(), [color](const Colors& one) { return one.colorType == color; });
    auto* signPicture =
        sign && sign->ChildCount() > 0 ? sign->Child(0)->GetInChildren<Engine::SpriteRenderer>(true) : nullptr;
    if (found != allColors.end()) {
        if (icon) icon->SetSprite(found->icon);
        if (signPicture) signPicture->SetSprite(found->icon);
    }
    if (sign) sign->SetActive(true);
}

// Filling

Engine::SceneObject* QP_ColorAccumulatorRenderer::FreePlace() const {
    for (const BagElements& group : allElementsInBag) {
        for (const auto& place : group.bagItems) {
            if (place && place->ChildCount() == 0) return place;
        }
    }
    return nullptr;
}

void QP_ColorAccumulatorRenderer::SetupElements(int maxElements, int health) {
    for (int filled = health; filled < maxElements; filled++) ShowElementInBag({});
}

void QP_ColorAccumulatorRenderer::ShowElementInBag(Engine::Action callback) {
    SoundManager::Play(SoundEvents::TILE_COLOR_ACCUMULATOR_FILL);
    Engine::SceneObject* place = FreePlace();
    if (!place || !icon) {
        callback();
        return;
    }
    Engine::SceneObject* element = GameObjectExtensions2::InstantiateOnParent(icon->Host(), place);
    element->SetLocalPosition(Engine::Zero);
    element->SetLocalScale(0);
    element->SetActive(true);
    const bool isLast = !myAccumulator || myAccumulator->hits == 0;
    Engine::ScaleTo(element, 1, isLast ? 0 : 1)
        .SetEase(isLast ? Engine::Ease::Linear : Engine::Ease::OutBounce)
        .OnComplete(std::move(callback));
}

void QP_ColorAccumulatorRenderer::UpdateContent(Engine::Action callback) {
    ShowElementInBag(std::move(callback));
}

void QP_ColorAccumulatorRenderer::FlyToBag(Engine::SceneObject* item, Vector3 destination, Engine::Action onDone,
                                           Engine::Action forceDestroy) {
    const Engine::Action landed(this, [this, onDone, forceDestroy] {
        delayCounter--;
        if (myAccumulator && myAccumulator->hits == 0 && delayCounter == 0) {
            CloseBag();
            DeleteElementSign();
            forceDestroy();
        }
        onDone();
    });
    delayCounter++;
    if (!item || !animationEffectOnCollectTile) {
        Engine::Destroy(item);
        landed();
        return;
    }
    auto* flight = Engine::Instantiate(animationEffectOnCollectTile);
    const float tilt = item->Position().x < destination.x ? -TiltOnTheWay : TiltOnTheWay;
    flight->Init({destination + AboveMouth, destination + InMouth}, icon ? icon->Sprite() : nullptr, {0, 0, tilt},
                 Host());
    EffectsManager::Instance()->ExecuteAnimationEffect(item, flight, {}, {}, {}, {}, {}, landed);
}

// Full

void QP_ColorAccumulatorRenderer::CloseBag() {
    SoundManager::Play(SoundEvents::TILE_COLOR_ACCUMULATOR_END);
    if (colorAccumDestroyAnimator) colorAccumDestroyAnimator->SetTrigger("Destroy");
}

void QP_ColorAccumulatorRenderer::DeleteElementSign() {
    if (!sign) return;
    sign->SetParent(nullptr);
    for (auto* picture : sign->GetAllInChildren<Engine::SpriteRenderer>(true))
        picture->SetSortingLayer("Effects&Particles");
    if (auto* fall = sign->Get<PhysicsComponent>()) fall->ActivatePhysics();
    sign->AddComponent<Autodestroy>()->lifeTime = SignLifeTime;
    sign = nullptr;
}

void QP_ColorAccumulatorRenderer::DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) {
    const bool isSeen =
        ActiveAndEnabled() && !dynamic_cast<MatchRuleComboBase*>(source) && !dynamic_cast<AbstractPowerUp*>(source);
    if (isSeen && masterPivot) Engine::ScaleTo(masterPivot, deleteViewScale, 0.5f);
    QP_TileView::DestroyView(source, useEffect, std::move(endCallback));
}

void QP_ColorAccumulatorRenderer::PrepareForFlyToObjective() {
    if (!masterPivot) return;
    masterPivot->SetLocalPosition({0, 0, 1});
    Engine::ScaleTo(masterPivot, 1, 0.4f).SetDelay(0.6f);
}
