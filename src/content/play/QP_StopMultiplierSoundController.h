#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"

// The sound of matches rises with each one of a cascade. When the board has been quiet for a moment it begins again.
class QP_StopMultiplierSoundController : public AbstractController {
public:
    float multiplierWait = 0.5f;

    void OnDestroy() override;
    void InitializeController() override;

private:
    void HandleOnPostEvent(const std::string& name);
    void HandleOnAnyElementDestroyed(Match3BoardElement* element);
    void HandleOnDestroyLastFoundMatches();
    Engine::Routine WaitForMultiplierReset();

    float timeToWait = 0;

    BOOST_DESCRIBE_CLASS(QP_StopMultiplierSoundController, (AbstractController), (multiplierWait), (), ())
};
