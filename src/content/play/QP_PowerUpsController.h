#pragma once

#include "core/UseFramework.h"
#include "elements/powerups/PowerUpsController.h"

class QP_HintsController;

// Keeps hints away while a power-up is chosen. Every request to select one holds them back, also a refused one, until a
// request to deselect it.
class QP_PowerUpsController : public PowerUpsController {
public:
    AbstractPowerUp* SelectPowerUp(const std::string& powerUpId, bool deselectPreviousPowerUps) override;
    void DeselectPowerUp(const std::string& powerUpId) override;
    bool IsAnyPowerUpRunning() const override { return !currentPowerUpInUse.empty(); }
    // Not a booster.
    bool IsPowerUpSubtype(const std::string& powerUpId) const;

private:
    QP_HintsController* HintsController();

    Engine::Ref<QP_HintsController> hintsController;

    BOOST_DESCRIBE_CLASS(QP_PowerUpsController, (PowerUpsController), (), (), ())
};
