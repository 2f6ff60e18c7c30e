/*
 * Shows a popup with two buttons, one that closes it and one that opens a feedback page whose
 * address is read from the tweaks at the click.
 */
#include "story/popups/DayEndPopup.h"

#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"
#include "flow/popups/PopupManager.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(DayEndPopup)

void DayEndPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<DayEndPopup>("Map/DayEndPopup");
    // The caller goes on even if there is no popup to close.
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void DayEndPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
    // The link leaves the popup open, so the player can come back from the page and close it.
    if (buttonTag != "link") return;
    const std::string address = TweaksSystem::Instance()->TryGetStringValue("FeedbackFormURL", "");
    Engine::Log::Info("url: " + address);
    Engine::Web::OpenPage(address);  // it may come from a server: this opens nothing but web pages
}
