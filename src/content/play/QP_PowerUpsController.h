/*
 * Declares the power-ups controller that blocks hints through one hold per active power-up.
 */
#pragma once

#include <map>
#include <string>

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "elements/powerups/PowerUpsController.h"

class QP_HintsController;

// Keeps hints away while a power-up is chosen.
class QP_PowerUpsController : public PowerUpsController {
public:
    AbstractPowerUp* SelectPowerUp(const std::string& powerUpId, bool deselectPreviousPowerUps) override;
    void DeselectPowerUp(const std::string& powerUpId) override;
    // Looks at the power-up in use; one that is merely selected has an entry in hintHolds but
    // doesn't count here.
    bool IsAnyPowerUpRunning() const override { return !currentPowerUpInUse.empty(); }
    // Not a booster.
    bool IsPowerUpSubtype(const std::string& powerUpId) const;

private:
    QP_HintsController* HintsController();

    Engine::Ref<QP_HintsController> hintsController;
    // With two power-ups active, hints stay away until both entries are erased.
    std::map<std::string, Match3Engine::LockHold> hintHolds;  // by the active power-up's id

    BOOST_DESCRIBE_CLASS(QP_PowerUpsController, (PowerUpsController), (), (), ())
};
