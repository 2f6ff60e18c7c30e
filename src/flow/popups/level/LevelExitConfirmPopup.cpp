#include "flow/popups/level/LevelExitConfirmPopup.h"

#include "board/level/Match3BoardGameLogic.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(LevelExitConfirmPopup)

void LevelExitConfirmPopup::Show(bool /*isRetry*/, Engine::Action onContinue, Engine::Action onExit) {
    auto* popup = PopupManager::Create<LevelExitConfirmPopup>("Game/LevelExitConfirmPopup");
    if (!popup) return onContinue();
    popup->onContinue = std::move(onContinue);
    popup->onExit = std::move(onExit);
    PopupManager::Instance()->Show(popup);
}

void LevelExitConfirmPopup::OnStart() {
    const int number = Savegame::Current().GetNextLevel();
    const std::string pattern = LocalizationManager::Instance()->GetText("GAME_LEVEL_IDX");
    if (titleLabel) titleLabel->SetContent(Engine::Format(pattern, number));
    auto* goals = GetInChildren<ObjectiveDisplayer>();
    if (goals && Match3BoardGameLogic::IsInstanceValid()) {
        goals->SetWinCondition(Match3BoardGameLogic::Instance()->CurrentWinCondition());
    }
    const bool isLifeAtStake = LivesDestroyer::IsLifeAtStake();
    if (loseLifeInfo) loseLifeInfo->Host()->SetActive(isLifeAtStake);
    ShowPart(safeLifeInfo, !isLifeAtStake);
}

void LevelExitConfirmPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "exit") Close(onExit);
    if (buttonTag == "continue") Close(onContinue);
}
