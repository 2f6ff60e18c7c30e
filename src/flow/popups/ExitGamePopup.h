#pragma once

#include "flow/popups/Popup.h"

class LocalizedText;

// Asks on the title screen whether the player wants to leave the game.
class ExitGamePopup : public Popup {
public:
    static void Show(Engine::Action onClose = {});

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onClose;
    Engine::Ref<LocalizedText> message;

    BOOST_DESCRIBE_CLASS(ExitGamePopup, (Popup), (), (), (message))
};
