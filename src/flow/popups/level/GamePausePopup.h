#pragma once

#include "flow/popups/PellwynPopup.h"

class PopupButton;

// A level's pause: the switches for sound and music, and the ways on.
class GamePausePopup : public PellwynPopup {
public:
    // The callback hears the id of the button that was chosen, such as "exit".
    static void Show(Engine::Callback<const std::string&> onOptionSelected, Engine::Action onClose);

    void OnCreate() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

protected:
    static void Open(const char* name, Engine::Callback<const std::string&> onOptionSelected, Engine::Action onClose);

private:
    void Refresh();
    void OnLevelWon();

    Engine::Ref<PopupButton> sfxButton;
    Engine::Ref<PopupButton> musicButton;
    Engine::Callback<const std::string&> onOptionSelected;
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(GamePausePopup, (PellwynPopup), (), (), (sfxButton, musicButton))
};

// The same on the map.
class MapPausePopup : public GamePausePopup {
public:
    static void Show(Engine::Callback<const std::string&> onOptionSelected, Engine::Action onClose);

    BOOST_DESCRIBE_CLASS(MapPausePopup, (GamePausePopup), (), (), ())
};
