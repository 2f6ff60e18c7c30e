#pragma once

#include <functional>

#include "flow/popups/PellwynPopup.h"

// Tells the player on the map that stars are won by playing, and takes them there.
class GameLoopPopup : public PellwynPopup {
public:
    static void Show(Engine::Action onPlayclicked = {});

    // Presses the map's play button; set by the map.
    static std::function<void()> pressPlay;

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onPlayclicked;

    BOOST_DESCRIBE_CLASS(GameLoopPopup, (PellwynPopup), (), (), ())
};
