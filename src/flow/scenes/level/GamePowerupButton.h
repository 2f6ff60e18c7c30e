#pragma once

#include <string>

#include "content/play/IPowerUpButton.h"
#include "core/UseFramework.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// One of the tools below the board: shows how many the player has, and takes it in hand. Whether a press takes it, puts
// it back or offers to buy more is decided by the level's running state.
class GamePowerupButton : public Engine::Component, public IPowerUpButton {
public:
    PowerupType powerupType = PowerupType::Hammer;

    PowerupType TypeOfPowerUp() const override { return powerupType; }
    Engine::SceneObject* ButtonObject() const override { return Host(); }
    AbstractPowerUp* Powerup() const;
    void SetPowerup(AbstractPowerUp* value);
    bool IsUsingPowerup() const { return isUsingPowerUp; }
    int Amount() const;
    std::string AmountString() const;
    // For a lesson, so that the tool can be tried out. It is used first, and goes with the level.
    void Lend() { isOneLent = true; }
    void TakeOne();  // it was used
    // No other tool is in hand, and the board rests.
    bool CanUsePowerup() const;

    // Calls back when the tool has done its work; never when it is put back unused.
    void StartPowerup(Engine::Action onPowerupExecuted);
    void CancelPowerup();
    void StartAnimation() override;
    void EndAnimation();
    void SelectButton(bool select);
    void UpdateUI();
    bool CanUpdateUI() const;

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void HandleOnPowerUpFinished(const std::string& id);
    void HandleOnPowerUpDeselected(const std::string& id);
    void HandleOnFinalPartyStarted();

    Engine::Ref<AbstractPowerUp> powerup;
    Engine::Ref<Engine::Text> noPUText;
    Engine::Ref<Engine::Text> remainingAmountLabel;
    Engine::Ref<Engine::Image> powerupIcon;
    Engine::Ref<Engine::SceneObject> lockedState;
    Engine::Ref<Engine::SceneObject> normalState;
    Engine::Ref<Engine::SceneObject> selectedState;
    bool ignoreSelectedState = false;
    Engine::Ref<Engine::SceneObject> goTutorialEffect;
    Engine::Ref<PowerUpsController> powerUpsController;
    Engine::Action executionCallback;
    bool isUsingPowerUp = false;
    bool isOneLent = false;
    Engine::Ref<FinalPartyController> finalPartyController;

    BOOST_DESCRIBE_CLASS(GamePowerupButton, (Engine::Component), (powerupType), (),
                         (noPUText, remainingAmountLabel, powerupIcon, lockedState, normalState, selectedState,
                          ignoreSelectedState, goTutorialEffect))
};
