#pragma once

#include <string>

#include "core/UseFramework.h"
#include "flow/fsm/FSM.h"

class GameCongratulationPanel;
class UIButtonClick;

// The player is paid, and celebrates. A level counts as won from the moment when its last goal is reached, which the
// save game notes. Who doesn't stay until this state is paid on leaving, or when the game starts again.
class GameFSMStateWin : public FSM::State {
public:
    static inline Engine::Event<> OnLevelWin;
    static inline Engine::Event<> OnCollectGameRewards;

    static void NoteWin();
    static bool IsPaymentDue();
    // What the last run couldn't pay any more. Only the bonus's coins are lost.
    static void PayForLastRun();

    bool HasPaid() const { return hasPaid; }
    int TotalLevelCompletedCoins() const { return totalLevelCompletedCoins; }

    void Enter() override;
    void Exit() override;
    // Puts the star, the coins and the next level into the save game, and saves it.
    void Pay();
    // The tool that comes with the level that is next now, or none.
    static AbstractPowerUp* CheckUnlocks();
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);

private:
    Engine::Ref<GameCongratulationPanel> congratsPanel;
    bool hasPaid = false;
    int totalLevelCompletedCoins = 0;
    Engine::Ref<AbstractPowerUp> powerupToUnlock;
};
