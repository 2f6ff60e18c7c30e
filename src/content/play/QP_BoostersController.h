#pragma once

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"

// Puts the boosters that the player chose before the level on the fresh board, one after the other.
class QP_BoostersController : public AbstractController {
public:
    float delayBetweenBoosters = 0;
    Match3Engine::LockCounter throwLock;  // tutorials hold them back

    PowerUpsController* PowerUpsController();

    void InitializeController() override;
    void Clean() override;

    virtual Engine::Routine ExecuteAndConsumeBoosters(std::vector<PowerupType> boosterIdsToExecute);

private:
    void HandleOnInitializePowerUpsController();

    Engine::Ref<Gemvale::Core::Controller::PowerUpsController> powerUpsController;

    BOOST_DESCRIBE_CLASS(QP_BoostersController, (AbstractController), (delayBetweenBoosters), (), ())
};
