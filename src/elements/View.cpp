#include "elements/View.h"

#include <algorithm>

#include "core/Debug.h"
#include "elements/camera/BoardCameraController.h"
#include "engine/animation/StateMachine.h"
#include "matching/ControllerManager.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(View)

using Engine::Vector3;

namespace {

constexpr float ShockwavePush = 0.1f;
constexpr float ShockwaveTime = 0.2f;  // there, and back again

void SetHighlightWeight(Engine::StateMachine* animator, float weight) {
    const int layer = animator->LayerIndex("Highlight");
    if (layer >= 0) animator->SetLayerWeight(layer, weight);
}

}  // namespace

void View::OnCreate() {
    if (!animator) animator = GetInChildren<Engine::StateMachine>();
    isViewDestroyed = false;
}

void View::Init(Engine::Object* element, bool forceInit) {
    if (initialized && !forceInit) return;
    owner = element;
    SetupView();
    initialized = true;
    IsActive = true;
}

void View::LinkEvent(EndCallback endCallback) {
    if (OnDestroyViewFinished) Debug::LogError("LINK ERROR");
    OnDestroyViewFinished = std::move(endCallback);
}

void View::PutAheadOfMask() {
    const auto* camera = ControllerManager::Find<BoardCameraController>();
    if (!camera) return;
    const Vector3 position = Host()->Position();
    Host()->SetPosition({position.x, position.y, std::max(camera->bottomMaskOffset.z, camera->topMaskOffset.z) - 1});
}

void View::Hit(Engine::Object* /*sourceDestroy*/, EndCallback endCallback) {
    endCallback(this);
}

void View::DestroyView(Engine::Object* /*sourceDestroy*/, bool /*useEffect*/, EndCallback endCallback) {
    if (isViewDestroyed) Debug::LogError("isViewDestroyed");
    LinkEvent(std::move(endCallback));
}

void View::RaiseOnDestroyViewFinished() {
    OnDestroyViewFinished(this);
    isViewDestroyed = true;
}

void View::Hightlight() {
    if (animator) {
        SetHighlightWeight(animator, 0.5f);
        animator->SetTrigger("highlight");
    }
    OnTileHighlight(owner);
}

void View::StopHighlight() {
    if (!animator) return;
    SetHighlightWeight(animator, 0);
    animator->ResetTrigger("highlight");
}

void View::HighlightPowerup() {
    if (animator) {
        SetHighlightWeight(animator, 0.5f);
        animator->SetTrigger("highlightPowerUp");
    }
    OnTileHighlightPowerup(owner);
}

void View::AffectedByShockwave(Vector3 origin) {
    shockWaveTween.Kill();
    const Engine::SceneObject* parent = Host()->Parent();
    if (!parent) return;
    const Vector3 push = parent->VectorToLocal(Engine::Normalised(parent->Position() - origin)) * ShockwavePush;
    shockWaveTween = Engine::MoveLocal(Host(), push, ShockwaveTime)
                         .SetEase(Engine::Ease::OutCubic)
                         .OnComplete({this, [this] {
                                          shockWaveTween = Engine::MoveLocal(Host(), Engine::Zero, ShockwaveTime)
                                                               .SetEase(Engine::Ease::InCubic)
                                                               .OnComplete({this, [this] { shockWaveTween = {}; }});
                                      }});
}

void View::OnAnimationUpdateCallback(Engine::StateMachine* machine, int layerIndex) {
    OnAnimationUpdate(owner, machine, layerIndex);
}

void View::OnAnimationFinishedCallback(Engine::StateMachine* machine, int layerIndex) {
    OnAnimationFinished(owner, machine, layerIndex);
}

}  // namespace Gemvale::Core::BoardComponent
