#include "flow/popups/level/SoftLosePopup.h"

#include "board/conditions/TimeLoseCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesDestroyer.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GameFSMStateLose.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "flow/uikit/texts/LocalizedText.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(SoftLosePopup)

SoftLosePopup* SoftLosePopup::Show(int continueCost, Engine::Action onContinue, Engine::Action onContinueToStore,
                                   Engine::Action onClose) {
    auto* popup = PopupManager::Create<SoftLosePopup>("Game/SoftLosePopup");
    if (!popup) {
        onClose();
        return nullptr;
    }
    popup->continueCost = continueCost;
    popup->onContinue = std::move(onContinue);
    popup->onContinueToStore = std::move(onContinueToStore);
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
    return popup;
}

void SoftLosePopup::OnStart() {
    const bool isLifeAtStake = LivesDestroyer::IsLifeAtStake();
    ShowPart(losePanelInfiniteLivesPivot, !isLifeAtStake);
    ShowPart(losePanelNormalLivesPivot, isLifeAtStake);
    ShowPart(buttonClose, true);
    ShowPart(buttonContinue, true);
    if (loseReasonText) loseReasonText->Host()->SetActive(true);
    auto* price = buttonContinue ? buttonContinue->GetInChildren<Engine::Text>() : nullptr;
    if (price) price->SetContent(std::to_string(continueCost));
    if (Match3BoardGameLogic::IsInstanceValid()) ShowLevel(*Match3BoardGameLogic::Instance());
}

void SoftLosePopup::ShowLevel(const Match3BoardGameLogic& logic) {
    if (auto* goals = GetInChildren<ObjectiveDisplayer>()) goals->SetWinCondition(logic.CurrentWinCondition());
    int offer = GameFSMStateLose::ExtraMoves();
    if (const auto* time = Engine::As<TimeLoseCondition>(logic.CurrentLoseCondition())) {
        offer = int(time->MaxTime);  // it starts again from the beginning
        if (title) title->SetKey("SOFT_LOSE_TITLE_TIME");
    }
    if (movesText) movesText->SetContent(Engine::Format("+{0}", offer));
}

void SoftLosePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "ButtonClose") {
        mustHideBoard = true;
        Close(onClose);
    } else if (buttonTag == "ButtonContinue") {
        if (Savegame::Current().coins < continueCost) return onContinueToStore();
        Close(onContinue);
    }
}

void SoftLosePopup::HideBoard() {
    if (mustHideBoard && GameFSM::Instance()) GameFSM::Instance()->HideBoardUI();
}
