/*
 * Ties the hint lock to the chosen power-ups. Selecting one stores a hold on that lock under its
 * id, and deselecting it gives the hold back.
 */
#include "content/play/QP_PowerUpsController.h"

#include "content/play/QP_HintsController.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"

REGISTER_CLASS(QP_PowerUpsController)

using Match3Engine::LockHold;

QP_HintsController* QP_PowerUpsController::HintsController() {
    if (!hintsController) hintsController = ControllerManager::Find<QP_HintsController>();
    return hintsController;
}

AbstractPowerUp* QP_PowerUpsController::SelectPowerUp(const std::string& powerUpId, bool deselectPreviousPowerUps) {
    auto* hints = HintsController();
    // Taken before the base class selects, so hints are already blocked while that runs. If the
    // power-up isn't active afterwards, the hold ends with this call.
    LockHold hold = hints ? LockHold(hints->blockHintLock) : LockHold();
    AbstractPowerUp* powerUp = PowerUpsController::SelectPowerUp(powerUpId, deselectPreviousPowerUps);
    if (GetActivePowerUp(powerUpId)) hintHolds[powerUpId] = std::move(hold);
    return powerUp;
}

void QP_PowerUpsController::DeselectPowerUp(const std::string& powerUpId) {
    hintHolds.erase(powerUpId);
    PowerUpsController::DeselectPowerUp(powerUpId);
}

bool QP_PowerUpsController::IsPowerUpSubtype(const std::string& powerUpId) const {
    const AbstractPowerUp* powerUp = GetPowerUp(powerUpId);
    return powerUp && powerUp->subType == PowerupSubType::PowerUp;
}
