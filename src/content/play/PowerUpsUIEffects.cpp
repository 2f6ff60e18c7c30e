/*
 * Darkens the level's display while a power-up waits for its target, and lifts the game camera
 * above it. A selection creates the shade and a second set of buttons and raises the camera's
 * depth. Use or deselection fades both out, and the end of the shade's fade calls RemoveAll, which
 * puts the depth back and destroys them. The handlers share one shade, one set of buttons and one
 * saved depth, so the old ones have to go before a new selection makes its own.
 */
#include "content/play/PowerUpsUIEffects.h"

#include "content/play/IPowerUpButton.h"
#include "content/play/QP_PowerUpsController.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "matching/ControllerManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(QP_PowerUpOverlay)
REGISTER_CLASS(QP_FakeGameUIPowerUps)
REGISTER_CLASS(PowerUpsUIEffects)

namespace {

constexpr float FadeTime = 0.3f;
constexpr float DepthAboveDisplay = 21;

}  // namespace

void QP_PowerUpOverlay::OnStart() {
    overlayImg = Get<Engine::Image>();
    // The fade takes a part of 1: 170 of 255 becomes about 0.67.
    Engine::Fade(overlayImg, overlayAlpha / 255, FadeTime);
}

void QP_PowerUpOverlay::DeactivateOverlay(Engine::Action onDone) {
    // The image is asked for again because overlayImg is empty until OnStart has run.
    Engine::Fade(Get<Engine::Image>(), 0, FadeTime).OnComplete(std::move(onDone));
}

void QP_FakeGameUIPowerUps::OnCreate() {
    fakeCanvas->SetEnabled(false);
}

void QP_FakeGameUIPowerUps::Initialize(Engine::Camera* camera) {
    fakeCanvas->SetCamera(camera);
    fakeCanvas->SetEnabled(true);
}

void PowerUpsUIEffects::OnStart() {
    if (Engine::SceneObject* camera = Engine::Find("GameCamera")) gameCamera = camera->Get<Engine::Camera>();
    // RemoveAll can be called from outside before a first selection. It then writes back this
    // depth instead of 0.
    if (gameCamera) cachedGameCameraDepth = gameCamera->Depth();
    _powerUpsController = ControllerManager::Instance()->GetController<QP_PowerUpsController>();
    if (!_powerUpsController) return;
    _powerUpsController->OnPowerUpSelected.Add(this, &PowerUpsUIEffects::HandleOnPowerUpSelected);
    _powerUpsController->OnPowerUpUsed.Add(this, &PowerUpsUIEffects::HandleOnPowerUpUsed);
    _powerUpsController->OnPowerUpDeselected.Add(this, &PowerUpsUIEffects::HandleOnPowerUpDeselected);
}

void PowerUpsUIEffects::OnDestroy() {
    if (!_powerUpsController) return;
    _powerUpsController->OnPowerUpSelected.Remove(this, &PowerUpsUIEffects::HandleOnPowerUpSelected);
    _powerUpsController->OnPowerUpUsed.Remove(this, &PowerUpsUIEffects::HandleOnPowerUpUsed);
    _powerUpsController->OnPowerUpDeselected.Remove(this, &PowerUpsUIEffects::HandleOnPowerUpDeselected);
}

void PowerUpsUIEffects::HandleOnPowerUpSelected(const std::string& id) {
    if (!_powerUpsController->IsPowerUpSubtype(id)) return;
    // What is left of the tool before goes at once, or its end would take this one's shade along.
    Engine::StopAllRoutines(this);
    // This also puts the camera's depth back before it is saved again below. Otherwise the raised
    // 21 would be saved as the depth to return to, and the board would stay above the display.
    if (imgPUOverlay || goFakeGameUIPrefab) RemoveAll();
    imgPUOverlay = Engine::Instantiate(imgPUOverlayPrefab, Host())->Get<QP_PowerUpOverlay>();
    LetPauseTakeTouches(false);
    if (gameCamera) {
        cachedGameCameraDepth = gameCamera->Depth();
        gameCamera->SetDepth(DepthAboveDisplay);
    }
    goFakeGameUIPrefab = Engine::Instantiate(fakePUGameUIPrefab);
    goFakeGameUIPrefab->Get<QP_FakeGameUIPowerUps>()->Initialize(GetInParents<Engine::Canvas>()->RootCanvas().Camera());
    ShowButton(id);
}

// The id has to be the name of the button's type. The other buttons are hidden in the copy alone,
// the display's own stay as they are under the shade.
void PowerUpsUIEffects::ShowButton(const std::string& id) const {
    for (auto* button : goFakeGameUIPrefab->GetAllInChildren<IPowerUpButton>(true)) {
        if (Engine::NameOf(button->TypeOfPowerUp()) == id) {
            button->StartAnimation();
        } else {
            button->ButtonObject()->SetActive(false);
        }
    }
}

void PowerUpsUIEffects::HandleOnPowerUpUsed(const std::string& id) {
    if (!_powerUpsController->IsPowerUpSubtype(id)) return;
    // The shade is tested when the delay is over, not now, since a RemoveAll in between may have
    // taken it.
    MonoBehaviorExtensions::DoAfterSeconds(this, delayToFinishPowerUpUIEffect, [this] {
        LetPauseTakeTouches(true);
        if (imgPUOverlay) FadeOut();
    });
}

void PowerUpsUIEffects::HandleOnPowerUpDeselected(const std::string& id) {
    if (!_powerUpsController->IsPowerUpSubtype(id)) return;
    LetPauseTakeTouches(true);
    if (imgPUOverlay) {
        // With a shade the removal waits for its fade. Without one no fade would call RemoveAll,
        // so it is called directly.
        FadeOut();
    } else {
        RemoveAll();
    }
}

void PowerUpsUIEffects::FadeOut() {
    Engine::Fade(goFakeGameUIPrefab->Get<Engine::CanvasGroup>(), 0, FadeTime);
    // Both fades take the same time, so the end of the shade's can remove the buttons as well.
    imgPUOverlay->DeactivateOverlay({this, &PowerUpsUIEffects::RemoveAll});
}

void PowerUpsUIEffects::RemoveAll() {
    if (gameCamera) gameCamera->SetDepth(cachedGameCameraDepth);
    // Not left to the frame's end, as a new selection makes its own shade and buttons right after
    // this call.
    if (imgPUOverlay) Engine::DestroyNow(imgPUOverlay->Host());
    Engine::DestroyNow(goFakeGameUIPrefab);
}

void PowerUpsUIEffects::LetPauseTakeTouches(bool value) const {
    if (auto* image = gameUIBtnPause ? gameUIBtnPause->Get<Engine::Image>() : nullptr) image->SetCatchesPointer(value);
}
