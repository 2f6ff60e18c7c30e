#pragma once

#include <string>

#include "engine/objects/Component.h"

class PopupButton;
class UIButtonClick;
class UILongPress;

// Notes for the analytics what the player presses. Stands on an object that lasts for the whole run.
class AnalyticsUIEventsListener : public Engine::Component {
public:
    void OnCreate() override;

private:
    void OnButtonClick(const std::string& id, UIButtonClick* button);
    void OnLongPress(UILongPress* press);
    void OnPopupButtonClick(PopupButton* button);

    BOOST_DESCRIBE_CLASS(AnalyticsUIEventsListener, (Engine::Component), (), (), ())
};
