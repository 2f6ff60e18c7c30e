/*
 * Passes a click on to the popup that the button sits in, found among its parents. AcceptsClick
 * decides whether the popup is in a state to listen.
 */
#include "flow/popups/PopupButton.h"

#include "engine/register/Register.h"
#include "flow/popups/Popup.h"

REGISTER_CLASS(PopupButton)

Engine::Event<PopupButton*> PopupButton::OnAnyPopupButtonClick;

::Popup* PopupButton::Popup() const {
    return GetInParents<::Popup>();
}

void PopupButton::OnStart() {
    ClickableControl::OnStart();
    if (Id() == "close") soundEventClick = SoundEvents::UI_BUTTON_CLOSE;
}

bool PopupButton::AcceptsClick() const {
    const ::Popup* popup = Popup();
    // Buttons work during the entry already, while the back key and the sheet wait for Idle.
    return popup && !popup->InBackground() &&
           (popup->state == ::Popup::State::AnimatingIn || popup->state == ::Popup::State::Idle);
}

void PopupButton::Report() {
    PlayClickSound();
    if (auto* popup = Popup()) popup->OnPopupPanelButtonClick(Id());
    // Listeners hear of it after the popup has acted, so it may be leaving by now.
    OnAnyPopupButtonClick(this);
}
