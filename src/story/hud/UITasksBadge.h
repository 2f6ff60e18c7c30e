#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

class Popup;

// The mark on the tasks button that says that a task can be paid. The nearest state machine shows it at the trigger
// "Entry", and can keep it while the switch "Payable" is on.
class UITasksBadge : public Engine::Component {
public:
    void UpdateBadge();

    void OnStart() override;

private:
    void OnPopupShow(Popup* popup);
    void OnPopupHide(Popup* popup);

    BOOST_DESCRIBE_CLASS(UITasksBadge, (Engine::Component), (), (), ())
};
