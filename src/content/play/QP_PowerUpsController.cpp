#include "content/play/QP_PowerUpsController.h"

#include "content/play/QP_HintsController.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"

REGISTER_CLASS(QP_PowerUpsController)

QP_HintsController* QP_PowerUpsController::HintsController() {
    if (!hintsController) hintsController = ControllerManager::Find<QP_HintsController>();
    return hintsController;
}

AbstractPowerUp* QP_PowerUpsController::SelectPowerUp(const std::string& powerUpId, bool deselectPreviousPowerUps) {
    if (auto* hints = HintsController()) hints->blockHintLock.Lock();
    return PowerUpsController::SelectPowerUp(powerUpId, deselectPreviousPowerUps);
}

void QP_PowerUpsController::DeselectPowerUp(const std::string& powerUpId) {
    if (auto* hints = HintsController()) hints->blockHintLock.Unlock();
    PowerUpsController::DeselectPowerUp(powerUpId);
}

bool QP_PowerUpsController::IsPowerUpSubtype(const std::string& powerUpId) const {
    const AbstractPowerUp* powerUp = GetPowerUp(powerUpId);
    return powerUp && powerUp->subType == PowerupSubType::PowerUp;
}
