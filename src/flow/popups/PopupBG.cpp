/*
 * Turns a click on the sheet into "close" for the front popup, provided it is Idle and allows
 * that.
 */
#include "flow/popups/PopupBG.h"

#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"

REGISTER_CLASS(PopupBG)

void PopupBG::OnPointerClick(const Engine::Pointer&) {
    Popup* front = PopupManager::Front();
    if (front && front->state == Popup::State::Idle && front->closeOnBackgroundClicked) {
        front->OnPopupPanelButtonClick("close");
    }
}
