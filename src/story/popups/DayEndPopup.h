#pragma once

#include "flow/popups/Popup.h"

// Says good night, and asks the player for their opinion on a web page.
class DayEndPopup : public Popup {
public:
    static void Show(Engine::Action onClose = {});

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(DayEndPopup, (Popup), (), (), ())
};
