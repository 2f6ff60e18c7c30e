#include "flow/scenes/level/GameFSMStateWin.h"

#include "content/play/Match3CoinsSystem.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/objects/Scene.h"
#include "flow/popups/level/ItemUnlockedPopup.h"
#include "flow/scenes/level/GameCongratulationPanel.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GameFreeFallCoins.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "matching/ControllerManager.h"
#include "services/state/PellwynBlackboard.h"

void GameFSMStateWin::Enter() {
    OnLevelWin();
    Pay();
    GameFSM* game = GameFSM::Instance();
    game->HideBoardUI();
    congratsPanel = game->congratulationsPanel->Get<GameCongratulationPanel>();
    // Its button is deaf until it has come in.
    congratsPanel->Initialize(
        totalLevelCompletedCoins,
        {game,
         [this] { UIButtonClick::onAnyButtonClick.Add(fsm, this, &GameFSMStateWin::UIButtonClick_onAnyButtonClick); }});
}

void GameFSMStateWin::Pay() {
    const auto* coinsSystem = Engine::FindFirst<Match3CoinsSystem>();
    totalLevelCompletedCoins = GameFreeFallCoins::CoinsPerLevel() + (coinsSystem ? coinsSystem->freeFallCoins : 0);
    Savegame& savegame = PellwynBlackboard::Instance()->savegame;
    savegame.SetNextLevel(savegame.GetNextLevel() + 1);
    savegame.coins += totalLevelCompletedCoins;
    powerupToUnlock = nullptr;
    if (savegame.CurrentGameContext() == Savegame::GameContext::NormalProgression) {
        savegame.starsCount++;
        powerupToUnlock = CheckUnlocks();
        if (powerupToUnlock) savegame.powerUps[powerupToUnlock->type()].amount = powerupToUnlock->FreeAmount();
    }
    savegame.Save();
}

void GameFSMStateWin::Exit() {
    UIButtonClick::onAnyButtonClick.Remove(this, &GameFSMStateWin::UIButtonClick_onAnyButtonClick);
}

AbstractPowerUp* GameFSMStateWin::CheckUnlocks() const {
    const auto* powerUps = ControllerManager::Instance()->GetController<PowerUpsController>();
    if (!powerUps) return nullptr;
    const int nextLevel =
        PellwynBlackboard::Instance()->savegame.GetNextLevel(Savegame::GameContext::NormalProgression);
    for (const auto& powerUp : powerUps->GetPowerUpsAvailables()) {
        if (powerUp && powerUp->UnlockLevel() == nextLevel) return powerUp;
    }
    return nullptr;
}

void GameFSMStateWin::UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button) {
    if (tag != "close") return;
    if (button) button->Host()->SetActive(false);
    const Engine::Action leave(static_cast<FSM*>(fsm), [this] {
        fsm->ChangeState(&GameFSM::Instance()->stateQuit, GameFSMStateQuitExitType::Map);
    });
    OnCollectGameRewards();
    congratsPanel->DoExtraAnimations();
    congratsPanel->DoMainRewardAnimation();
    congratsPanel->DoCoinsAnimation(totalLevelCompletedCoins, {static_cast<FSM*>(fsm), [this, leave] {
                                                                   if (powerupToUnlock) {
                                                                       ItemUnlockedPopup::Show(powerupToUnlock, leave);
                                                                   } else {
                                                                       leave();
                                                                   }
                                                               }});
}
