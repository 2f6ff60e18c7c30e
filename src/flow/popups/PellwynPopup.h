#pragma once

#include "flow/popups/Popup.h"

// A popup that says what the map shows of its own display meanwhile.
class PellwynPopup : public Popup {
public:
    enum class UITrigger { ShowAll, ShowOnlyTop, ShowOnlyCoins, ShowNothing };
    BOOST_DESCRIBE_NESTED_ENUM(UITrigger, ShowAll, ShowOnlyTop, ShowOnlyCoins, ShowNothing)

    UITrigger uiTrigger = UITrigger::ShowNothing;

    BOOST_DESCRIBE_CLASS(PellwynPopup, (Popup), (uiTrigger), (), ())
};
