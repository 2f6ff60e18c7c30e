#pragma once

#include <map>
#include <string>

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "flow/fsm/FSM.h"

class GamePowerupButton;
class Popup;
class UIButtonClick;

// The level is played, up to the bonus after the last goal.
class GameFSMStateRunning : public FSM::State {
public:
    // On entering, while the playground cheats are on: the developer tools answer with their overlay.
    static inline Engine::Event<> OnCheatsWanted;

    bool freeFallStarted = false;
    bool freeFallSkipped = false;
    bool hasShuffleFailed = false;  // no move can be made any more, however many are left
    Engine::Ref<FinalPartyController> finalPartyController;

    void Enter() override;
    void Execute() override;
    void Exit() override;
    void SubscribeToEvents(bool subscribe);
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);
    void ShowObjectiveCompletedPanel(Engine::Action onDone);

private:
    void HandleOnPopupShow(Popup* popup);
    void HandleOnPopupHide(Popup* popup);
    void HandleOnTileTap(DefaultTile* tile);
    void HandleOnUserStartedTilesSwitch(DefaultTile* source, DefaultTile* destination);
    void HandleOnUserTilesSwitchBad(DefaultTile* source, DefaultTile* destination);
    void HandleOnWinPending();
    void HandleOnLoseFinished();
    void HandleOnStartWinExtraAction(WinExtraAction* action);
    void HandleOnFinishWinExtraAction(WinExtraAction* action);
    void HandleOnFinalPartyStarted();
    void HandleOnFinalPartyFinished();
    void HandleOnBoardShuffleDetected();
    void HandleOnBoardShuffleFailed() { hasShuffleFailed = true; }

    void PressPowerup(GamePowerupButton* button);
    void PressPause();
    void StartBoughtPowerup(Engine::Ref<GamePowerupButton> button);
    static void StartPowerup(Engine::Ref<GamePowerupButton> button);

    std::map<Engine::Ref<Popup>, Match3Engine::LockHold> popupHolds;  // on the board's input, by those on the screen
};
