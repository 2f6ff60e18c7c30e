#include "flow/popups/level/GamePausePopup.h"

#include <nlohmann/json.hpp>

#include "engine/register/Register.h"
#include "engine/register/Types.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/level/GameFSMStateWin.h"
#include "services/outside/Analytics.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(GamePausePopup)
REGISTER_CLASS(MapPausePopup)

namespace {

void ShowSwitch(PopupButton* button, bool on) {
    if (!button) return;
    if (auto* check = button->Host()->Find("Check")) check->SetActive(!on);
    if (auto* icon = button->Host()->Find("Icon_On")) icon->SetActive(on);
}

}  // namespace

void GamePausePopup::Show(Engine::Callback<const std::string&> onOptionSelected, Engine::Action onClose) {
    Open("Game/PausePopup", std::move(onOptionSelected), std::move(onClose));
}

void MapPausePopup::Show(Engine::Callback<const std::string&> onOptionSelected, Engine::Action onClose) {
    Open("Map/PausePopup", std::move(onOptionSelected), std::move(onClose));
}

void GamePausePopup::Open(const char* name, Engine::Callback<const std::string&> onOptionSelected,
                          Engine::Action onClose) {
    auto* popup = PopupManager::Create<GamePausePopup>(name);
    if (!popup) return onClose();
    popup->onOptionSelected = std::move(onOptionSelected);
    popup->onClose = std::move(onClose);
    Analytics::LogEvent("options", {{"option", "tbd"}, {"action", "tbd"}});
    PopupManager::Instance()->Show(popup);
}

void GamePausePopup::OnCreate() {
    Refresh();
    GameFSMStateWin::OnLevelWin.Add(this, &GamePausePopup::OnLevelWon);
}

void GamePausePopup::OnLevelWon() {
    GameFSMStateWin::OnLevelWin.Remove(this, &GamePausePopup::OnLevelWon);
    OnPopupPanelButtonClick("close");
}

void GamePausePopup::Refresh() {
    const SoundManager* sound = SoundManager::Instance();
    ShowSwitch(sfxButton, sound && sound->SfxEnabled());
    ShowSwitch(musicButton, sound && sound->MusicEnabled());
}

void GamePausePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    SoundManager* sound = SoundManager::Instance();
    if (buttonTag == "toggleFX") {
        if (sound) sound->EnableSFX(!sound->SfxEnabled());
        Refresh();
    } else if (buttonTag == "toggleMusic") {
        if (sound) sound->EnableMusic(!sound->MusicEnabled());
        Refresh();
    } else if (buttonTag == "close") {
        Close(onClose);
    } else {
        Close([onOptionSelected = onOptionSelected, buttonTag] { onOptionSelected(buttonTag); });
    }
}
