#include "flow/scenes/level/GameFSMStateWin.h"

#include "board/grid/ConfigurationSets.h"
#include "content/play/Match3CoinsSystem.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/popups/level/ItemUnlockedPopup.h"
#include "flow/scenes/level/GameCongratulationPanel.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GameFreeFallCoins.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/state/Savegame.h"

void GameFSMStateWin::NoteWin() {
    Savegame& savegame = Savegame::Current();
    savegame.GetProgressionInfo().isWon = true;
    savegame.Save();
    Engine::Log::Info(Engine::Format("Level {0} is won", savegame.GetNextLevel()));
}

bool GameFSMStateWin::IsPaymentDue() {
    return Savegame::Current().GetProgressionInfo().isWon;
}

void GameFSMStateWin::PayForLastRun() {
    Savegame& savegame = Savegame::Current();
    const Savegame::GameContext current = savegame.CurrentGameContext();
    for (const auto context : {Savegame::GameContext::NormalProgression, Savegame::GameContext::EndLevelContent}) {
        savegame.SetCurrentGameContext(context);
        if (IsPaymentDue()) GameFSMStateWin().Pay();
    }
    savegame.SetCurrentGameContext(current);
}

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
    hasPaid = true;
    Savegame& savegame = Savegame::Current();
    savegame.SetNextLevel(savegame.GetNextLevel() + 1);
    savegame.EarnCoins(totalLevelCompletedCoins);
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

// Asks the set itself: the game may be paying as it starts, without a level.
AbstractPowerUp* GameFSMStateWin::CheckUnlocks() {
    const PowerUpsSet* set = PowerUpsSet::Instance();
    if (!set) return nullptr;
    const int nextLevel = Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
    for (AbstractPowerUp* powerUp : set->GetAllPrefabs<AbstractPowerUp>()) {
        if (powerUp->UnlockLevel() == nextLevel) return powerUp;
    }
    return nullptr;
}

void GameFSMStateWin::UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button) {
    if (tag != "close") return;
    if (button) button->Host()->SetActive(false);
    const Engine::Action leave(static_cast<FSM*>(fsm),
                               [] { GameFSM::Instance()->Leave(GameFSMStateQuitExitType::Map); });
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
