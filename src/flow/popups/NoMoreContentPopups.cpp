/*
 * Both popups are built from a template, given the caller's callback and put on the pile; their
 * buttons then decide how they close. Show answers the caller at once when no popup could be
 * created.
 */
#include "flow/popups/NoMoreContentPopups.h"

#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"
#include "services/outside/HelpShiftManager.h"

REGISTER_CLASS(NoMoreLevelsPopup)
REGISTER_CLASS(NoMoreTasksPopup)

std::function<void()> NoMoreLevelsPopup::showChallenge;

void NoMoreLevelsPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<NoMoreLevelsPopup>("Map/NoMoreLevelsPopup");
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void NoMoreLevelsPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
    // Here showChallenge runs in place of onClose, once the popup is off the pile. It is checked
    // because it stays empty until the challenge sets it.
    if (buttonTag == "play")
        Close([] {
            if (showChallenge) showChallenge();
        });
}

void NoMoreTasksPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<NoMoreTasksPopup>("Map/NoMoreTasksPopup");
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void NoMoreTasksPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
    // The help button leaves the popup open behind the conversation.
    if (buttonTag != "HelpShiftBtn") return;
    if (auto* helpDesk = HelpShiftManager::Instance()) helpDesk->ShowConversation();
}
