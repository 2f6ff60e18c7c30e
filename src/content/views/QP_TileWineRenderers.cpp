#include "content/views/QP_TileWineRenderers.h"

#include "core/FlyToTarget.h"
#include "elements/DefaultTile.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"

REGISTER_CLASS(QP_TileWineBoxRenderer)
REGISTER_CLASS(QP_TileWineBottleRenderer)

// The box

void QP_TileWineBoxRenderer::Open(int initialLayers) {
    if (std::exchange(isOpen, true)) return;
    if (rendererAnimator) rendererAnimator->SetTrigger("Open");
    SetInitialLayers(initialLayers);
}

void QP_TileWineBoxRenderer::SetInitialLayers(int layers) {
    currentLayers = layers;
    for (int i = 0; i < int(bottles.size()); i++) {
        if (bottles[i]) bottles[i]->SetActive(i < CurrentBottlePosition());
    }
}

Engine::SceneObject* QP_TileWineBoxRenderer::NextBottlePivot() const {
    const int next = CurrentBottlePosition();
    return next >= 0 && next < int(bottles.size()) && bottles[next] ? bottles[next]->Find("Pivot") : nullptr;
}

void QP_TileWineBoxRenderer::AddBottleAnimation(DefaultTile* bottle, Engine::Action onDone) {
    Engine::SceneObject* pivot = NextBottlePivot();
    auto* flying = bottle && bottle->view ? Engine::As<QP_TileWineBottleRenderer>(bottle->view) : nullptr;
    currentLayers--;
    if (!pivot || !flying || !collectBottleAnimationEffect) {
        onDone();
        return;
    }
    // The bottle's own destruction goes on without a picture.
    bottle->view = nullptr;
    flying->KillShockwave();
    auto* flight = Engine::Instantiate(collectBottleAnimationEffect);
    flight->Init(pivot->Position());
    const Engine::Ref<Engine::SceneObject> place = pivot;
    EffectsManager::Instance()->ExecuteAnimationEffect(
        flying->Host(), flight,
        {this,
         [this, bottleView = Engine::Ref(flying), place] {
             bottleView->LeaveForBox();
             Engine::After(this, showParticlesDelay, [this, place] { ShowParticles(place); });
         }},
        {}, {}, {}, {}, {this, [this, flown = Engine::Ref(flying->Host()), place, onDone = std::move(onDone)] {
                             HandleOnBottleArrived(flown, place, onDone);
                         }});
}

void QP_TileWineBoxRenderer::ShowParticles(Engine::SceneObject* pivot) {
    if (!addBottleParticlesPrefab || !pivot) return;
    Engine::Instantiate(addBottleParticlesPrefab.Readable(), pivot->Position(), Engine::Quaternion(1, 0, 0, 0))
        ->SetParent(Host());
}

void QP_TileWineBoxRenderer::HandleOnBottleArrived(Engine::SceneObject* flown, Engine::SceneObject* pivot,
                                                   Engine::Action onDone) {
    Engine::Destroy(flown);
    Engine::After(this, showNewBottleDelay, [slot = Engine::Ref(pivot->Parent())] {
        if (slot) slot->SetActive(true);
    });
    Engine::After(this, addBottleAnimationDuration, onDone);
    punch.Kill(true);
    punch = Engine::PunchScale(Host(), Engine::Vector3(punchEffect), 0.5f, 1, 0.5f);
}

// The bottle

void QP_TileWineBottleRenderer::LeaveForBox() {
    if (rendererAnimator) rendererAnimator->SetTrigger("Destroy");
}

void QP_TileWineBottleRenderer::FlyToBox(Engine::Vector3 destination, Engine::Action onDone) {
    auto* flight = Host()->AddComponent<Utils::FlyToTarget>();
    flight->SetupFly({flyAnimationTime, middlePoint, upRandom, flyMovementEase});
    LeaveForBox();
    flight->FlyTo(destination, {}, std::move(onDone));
}
