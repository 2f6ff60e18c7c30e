#pragma once

#include "engine/objects/Event.h"
#include "flow/uikit/buttons/ClickableControl.h"

class Popup;

// A button of a popup: sends its id to the popup's OnPopupPanelButtonClick.
class PopupButton : public ClickableControl {
public:
    static Engine::Event<PopupButton*> OnAnyPopupButtonClick;

    ::Popup* Popup() const;

    void OnStart() override;

protected:
    bool AcceptsClick() const override;
    void Report() override;

    BOOST_DESCRIBE_CLASS(PopupButton, (ClickableControl), (), (), ())
};
