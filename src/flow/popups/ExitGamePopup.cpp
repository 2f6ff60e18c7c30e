/*
 * Saves the game as soon as the question appears, then quits or goes back by the button pressed.
 * Showing it without an available popup counts as closing it, so onClose still runs.
 */
#include "flow/popups/ExitGamePopup.h"

#include "engine/Game.h"
#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/texts/LocalizedText.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(ExitGamePopup)

void ExitGamePopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<ExitGamePopup>("Home/ExitGamePopup");
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

// It says that everything is saved, and that has to be true.
void ExitGamePopup::OnStart() {
    // A failed save swaps the message for one that says so, before the player decides.
    if (!Savegame::Current().Save()) message->SetKey("EXIT_GAME_UNSAVED");
}

void ExitGamePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "exit") Engine::Game::Quit();
    if (buttonTag == "close") Close(onClose);
}
