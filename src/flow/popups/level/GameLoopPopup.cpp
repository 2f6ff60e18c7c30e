#include "flow/popups/level/GameLoopPopup.h"

#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"

REGISTER_CLASS(GameLoopPopup)

std::function<void()> GameLoopPopup::pressPlay;

void GameLoopPopup::Show(Engine::Action onPlayclicked) {
    auto* popup = PopupManager::Create<GameLoopPopup>("Map/GameLoopPopup");
    if (!popup) return;
    popup->onPlayclicked = std::move(onPlayclicked);
    PopupManager::Instance()->Show(popup);
}

void GameLoopPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag != "playLevel") return Close();
    Close([onPlayclicked = onPlayclicked] {
        if (pressPlay) pressPlay();
        onPlayclicked();
    });
}
