#include "flow/popups/PopupBG.h"

#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"

REGISTER_CLASS(PopupBG)

void PopupBG::OnPointerClick(const Engine::Pointer&) {
    const PopupManager* manager = PopupManager::Instance();
    Popup* front = manager ? manager->FrontPopup() : nullptr;
    if (front && front->state == Popup::State::Idle && front->closeOnBackgroundClicked) {
        front->OnPopupPanelButtonClick("close");
    }
}
