#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

// Knows whether leaving the level costs a life: from the first move or tool until the goal is reached. Until the game
// comes back from a pause, that life counts as lost.
class LivesDestroyer : public Engine::Component {
public:
    bool destroyLifeOnPause() const { return armed; }
    bool CanDestroyLife() const;
    void DestroyLife();

    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnStartGame();
    void OnPowerUpUsed(const std::string& id);
    void Arm();
    void Disarm();

    Engine::Ref<Gemvale::Core::Match3BoardGameLogic> boardLogic;
    bool armed = false;
    bool pauseLifeDestroyed = false;

    BOOST_DESCRIBE_CLASS(LivesDestroyer, (Engine::Component), (), (), ())
};
