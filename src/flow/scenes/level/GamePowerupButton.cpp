#include "flow/scenes/level/GamePowerupButton.h"

#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/bonus/FinalPartyController.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "flow/uikit/buttons/UIButtonClickScale.h"
#include "matching/ControllerManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GamePowerupButton)

void GamePowerupButton::OnCreate() {
    selectedState->SetActive(false);
    lockedState->SetActive(false);
    normalState->SetActive(true);
    powerUpsController = ControllerManager::Instance()->GetController<PowerUpsController>();
    if (powerUpsController) {
        powerUpsController->OnPowerUpFinished.Add(this, &GamePowerupButton::HandleOnPowerUpFinished);
        powerUpsController->OnPowerUpDeselected.Add(this, &GamePowerupButton::HandleOnPowerUpDeselected);
    }
    const auto* tools = PowerUpsSet::Instance();
    powerup = tools ? tools->GetPrefabByPowerUpType(powerupType) : nullptr;
    if (!powerup) {
        Engine::Destroy(Host());
        return;
    }
    if (!powerup->IsUnlocked()) {
        lockedState->SetActive(true);
        normalState->SetActive(false);
        Engine::Destroy(Get<UIButtonClick>());
        Engine::Destroy(Get<Engine::Button>());
    }
}

void GamePowerupButton::OnStart() {
    finalPartyController = ControllerManager::Instance()->GetController<FinalPartyController>();
    if (finalPartyController) {
        finalPartyController->OnFinalPartyStarted.Add(this, &GamePowerupButton::HandleOnFinalPartyStarted);
    }
    UpdateUI();
}

void GamePowerupButton::OnUpdate() {
    if (!CanUpdateUI()) return;
    const bool hasSome = Amount() > 0;
    noPUText->Host()->SetActive(!hasSome);
    remainingAmountLabel->Host()->SetActive(hasSome);
    if (hasSome) remainingAmountLabel->SetContent(AmountString());
}

void GamePowerupButton::OnDestroy() {
    if (powerUpsController) {
        powerUpsController->OnPowerUpFinished.Remove(this, &GamePowerupButton::HandleOnPowerUpFinished);
        powerUpsController->OnPowerUpDeselected.Remove(this, &GamePowerupButton::HandleOnPowerUpDeselected);
    }
    if (finalPartyController) {
        finalPartyController->OnFinalPartyStarted.Remove(this, &GamePowerupButton::HandleOnFinalPartyStarted);
    }
}

AbstractPowerUp* GamePowerupButton::Powerup() const {
    return powerup;
}

void GamePowerupButton::SetPowerup(AbstractPowerUp* value) {
    powerup = value;
}

std::string GamePowerupButton::AmountString() const {
    const int amount = Amount();
    return amount > 0 ? std::to_string(amount) : "";
}

int GamePowerupButton::Amount() const {
    return powerup->Amount() + isOneLent;
}

void GamePowerupButton::TakeOne() {
    if (std::exchange(isOneLent, false)) return;
    powerup->SetAmount(powerup->Amount() - 1);
    Savegame::Current().Save();
}

bool GamePowerupButton::CanUsePowerup() const {
    return powerUpsController && !powerUpsController->IsAnyPowerUpRunning() &&
           StabilityChecker::Instance()->IsStable() && !Match3BoardGameLogic::Instance()->IsReshuffling();
}

void GamePowerupButton::StartPowerup(Engine::Action onPowerupExecuted) {
    StartAnimation();
    executionCallback = std::move(onPowerupExecuted);
    powerUpsController->SelectPowerUp(powerup->id, true);
}

void GamePowerupButton::CancelPowerup() {
    if (!powerUpsController->IsRunningPowerUp(powerup->id)) powerUpsController->DeselectPowerUp(powerup->id);
}

void GamePowerupButton::StartAnimation() {
    SelectButton(true);
    isUsingPowerUp = true;
    if (auto* scale = Get<UIButtonClickScale>()) scale->SetEnabled(false);
    if (goTutorialEffect) goTutorialEffect->SetActive(true);
}

void GamePowerupButton::EndAnimation() {
    if (isUsingPowerUp) {
        isUsingPowerUp = false;
        if (goTutorialEffect) goTutorialEffect->SetActive(false);
        if (auto* scale = Get<UIButtonClickScale>()) scale->SetEnabled(true);
    }
    Host()->SetLocalScale(1);
    SelectButton(false);
}

void GamePowerupButton::SelectButton(bool select) {
    if (ignoreSelectedState) return;
    normalState->SetActive(!select);
    selectedState->SetActive(select);
    if (!select) return;
    Engine::SceneObject* icon = selectedState->Find("Icon");
    if (auto* image = icon ? icon->Get<Engine::Image>() : nullptr) image->SetSprite(powerup->icon);
}

void GamePowerupButton::UpdateUI() {
    if (!CanUpdateUI()) return;
    remainingAmountLabel->SetContent(AmountString());
    powerupIcon->SetSprite(powerup->icon);
}

bool GamePowerupButton::CanUpdateUI() const {
    if (!powerup) return false;
    return normalState->ActiveSelf() || (!ignoreSelectedState && selectedState->ActiveSelf());
}

// The controller deselects a tool before it tells that it has finished, so one that is still in use was only chosen.
void GamePowerupButton::HandleOnPowerUpFinished(const std::string& id) {
    if (!powerup || id != powerup->id || isUsingPowerUp) return;
    executionCallback();
    UpdateUI();
    EndAnimation();
}

void GamePowerupButton::HandleOnPowerUpDeselected(const std::string& id) {
    if (powerup && id == powerup->id) EndAnimation();
}

void GamePowerupButton::HandleOnFinalPartyStarted() {
    if (!Match3BoardGameLogic::Instance()->IsGameOver()) return;  // another board follows
    if (auto* click = Get<UIButtonClick>()) click->SetEnabled(false);
}
