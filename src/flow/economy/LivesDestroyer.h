#pragma once

#include <optional>

#include "core/Framework.h"
#include "engine/objects/Component.h"

// Knows whether leaving the level costs a life: from the first move or tool until the last goal is reached. Until the
// game comes back from a pause, that life counts as lost.
class LivesDestroyer : public Engine::Component {
public:
    bool destroyLifeOnPause() const { return armed; }
    bool CanDestroyLife() const;
    static bool IsLifeAtStake();  // in this scene
    void DestroyLife();
    // For whoever tells the player what leaving costs: it stays so until play goes on, even if endless lives run out.
    void Settle();

    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnStartGame();
    void OnPowerUpUsed(const std::string& id);
    void Arm();
    void Disarm();

    bool armed = false;
    std::optional<bool> settled;
    bool pauseLifeDestroyed = false;

    BOOST_DESCRIBE_CLASS(LivesDestroyer, (Engine::Component), (), (), ())
};
