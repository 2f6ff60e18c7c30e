#pragma once

#include <string>

#include "core/UseFramework.h"
#include "flow/fsm/FSM.h"

class GameCongratulationPanel;
class UIButtonClick;

// The player is paid, and celebrates.
class GameFSMStateWin : public FSM::State {
public:
    static inline Engine::Event<> OnLevelWin;
    static inline Engine::Event<> OnCollectGameRewards;

    int TotalLevelCompletedCoins() const { return totalLevelCompletedCoins; }

    void Enter() override;
    void Exit() override;
    // Puts the star, the coins and the next level into the save game, and saves it.
    void Pay();
    // The tool that comes with the level that is next now, or none.
    AbstractPowerUp* CheckUnlocks() const;
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);

private:
    Engine::Ref<GameCongratulationPanel> congratsPanel;
    int totalLevelCompletedCoins = 0;
    Engine::Ref<AbstractPowerUp> powerupToUnlock;
};
