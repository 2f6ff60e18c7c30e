/*
 * Waits for required content to download and tells the caller whether it arrived. The check starts
 * once the popup has finished appearing; its success closes with true, while the button cancels it
 * and closes with false. Both ways end in Close(bool), which passes the result to onClose.
 */
#include "flow/popups/IngameDownloadPopup.h"

#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"
#include "services/bundles/RequiredAssetBundlesChecker.h"

REGISTER_CLASS(IngameDownloadPopup)

void IngameDownloadPopup::Show(Engine::Callback<bool> onClose) {
    auto* popup = PopupManager::Create<IngameDownloadPopup>("Common/IngameDownloadPopup");
    // No popup means no check, so the answer is false.
    if (!popup) return onClose(false);
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void IngameDownloadPopup::AnimateIn(Engine::Action onDone) {
    PellwynPopup::AnimateIn({this, [this, onDone = std::move(onDone)] {
                                 StartCheck();
                                 onDone();
                             }});
}

void IngameDownloadPopup::StartCheck() {
    // Keeps a repeated AnimateIn from starting a second check.
    if (checking) return;
    checking = true;
    abChecker = GetInChildren<RequiredAssetBundlesChecker>();
    if (abChecker) abChecker->Check({this, [this] { Close(true); }});
}

void IngameDownloadPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag != "close") return;
    // There is no checker before StartCheck has run or if none was found, so nothing needs
    // cancelling.
    if (abChecker)
        abChecker->Cancel({this, [this] { Close(false); }});
    else
        Close(false);
}

void IngameDownloadPopup::Close(bool success) {
    // The base class is named because Close(bool) hides its Close; onClose is copied into the
    // action.
    PellwynPopup::Close([onClose = onClose, success] { onClose(success); });
}
