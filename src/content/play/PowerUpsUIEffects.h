#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class Canvas;
class Image;
}  // namespace Engine
class QP_PowerUpsController;

// The shade over the level's display while a power-up waits for its target.
class QP_PowerUpOverlay : public Engine::Component {
public:
    float overlayAlpha = 170;  // of 255

    void DeactivateOverlay(Engine::Action onDone);

    void OnStart() override;

private:
    Engine::Ref<Engine::Image> overlayImg;

    BOOST_DESCRIBE_CLASS(QP_PowerUpOverlay, (Engine::Component), (overlayAlpha), (), ())
};

// The power-ups' buttons once more, above the shade. It is seen from Initialize on.
class QP_FakeGameUIPowerUps : public Engine::Component {
public:
    void Initialize(Engine::Camera* camera);

    void OnCreate() override;

private:
    Engine::Ref<Engine::Canvas> fakeCanvas;

    BOOST_DESCRIBE_CLASS(QP_FakeGameUIPowerUps, (Engine::Component), (), (), (fakeCanvas))
};

// While a power-up waits for its target only the board and the power-up's own button stay bright.
class PowerUpsUIEffects : public Engine::Component {
public:
    void OnStart() override;
    void OnDestroy() override;

    // At once, instead of fading: the lifted board would lie over whatever comes now.
    void RemoveAll();

private:
    void HandleOnPowerUpSelected(const std::string& id);
    void HandleOnPowerUpUsed(const std::string& id);
    void HandleOnPowerUpDeselected(const std::string& id);
    void ShowButton(const std::string& id) const;
    void FadeOut();
    void LetPauseTakeTouches(bool value) const;

    Engine::Ref<Engine::SceneObject> fakePUGameUIPrefab;
    Engine::Ref<Engine::SceneObject> imgPUOverlayPrefab;
    Engine::Ref<Engine::SceneObject> gameUIBtnPause;
    float delayToFinishPowerUpUIEffect = 0;
    Engine::Ref<QP_PowerUpsController> _powerUpsController;
    Engine::Ref<Engine::SceneObject> goFakeGameUIPrefab;
    float cachedGameCameraDepth = 0;
    Engine::Ref<QP_PowerUpOverlay> imgPUOverlay;
    Engine::Ref<Engine::Camera> gameCamera;

    BOOST_DESCRIBE_CLASS(PowerUpsUIEffects, (Engine::Component), (), (),
                         (fakePUGameUIPrefab, imgPUOverlayPrefab, gameUIBtnPause, delayToFinishPowerUpUIEffect))
};
