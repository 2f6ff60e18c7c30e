/*
 * Offers to continue a lost level for coins. Show stores the price and three callbacks, OnStart
 * fills in the panel, and a button press picks the callback that answers.
 */
#include "flow/popups/SoftLosePopup.h"

#include "engine/Register.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"
#include "flow/popups/PopupManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(SoftLosePopup)

namespace {

void SetActive(const Engine::Ref<Engine::SceneObject>& object, bool active) {
    if (object) object->SetActive(active);
}

}  // namespace

SoftLosePopup* SoftLosePopup::Show(int continueCost, Engine::Action onContinue, Engine::Action onContinueToStore,
                                   Engine::Action onClose) {
    auto* popup = PopupManager::Create<SoftLosePopup>("Game/SoftLosePopup");
    if (!popup) return nullptr;
    popup->continueCost = continueCost;
    popup->onContinue = std::move(onContinue);
    popup->onContinueToStore = std::move(onContinueToStore);
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
    return popup;
}

void SoftLosePopup::OnStart() {
    // Exactly one of the two lives panels is switched on, if the template has both.
    SetActive(losePanelInfiniteLivesPivot, LivesSystem::InfiniteLives());
    SetActive(losePanelNormalLivesPivot, !LivesSystem::InfiniteLives());
    SetActive(buttonClose, true);
    SetActive(buttonContinue, true);
    if (loseReasonText) loseReasonText->Host()->SetActive(true);
    if (!buttonContinue) return;
    if (auto* price = buttonContinue->GetInChildren<Engine::Text>()) price->SetContent(std::to_string(continueCost));
}

void SoftLosePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "ButtonClose") {
        // Set before Close, which runs onClose at once; the callback can rely on it.
        mustHideBoard = true;
        Close(onClose);
    } else if (buttonTag == "ButtonContinue") {
        // At a cost of 900, a player with 500 coins is sent to the store and the popup stays open;
        // with 900 it closes and onContinue runs. No coins are taken here.
        if (PellwynBlackboard::Instance()->savegame.coins < continueCost) return onContinueToStore();
        Close(onContinue);
    }
}

void SoftLosePopup::HideBoard() {}
