#pragma once

#include <optional>

#include "flow/popups/PellwynPopup.h"

// Moves the map's display in and out, by the state machine on its object.
class MainUIAnimations : public Engine::Component {
public:
    // Takes effect at the end of the frame; the last one wins.
    void SetTrigger(PellwynPopup::UITrigger trigger) { thisFrameTrigger = trigger; }

    void OnLateUpdate() override;

private:
    std::optional<PellwynPopup::UITrigger> thisFrameTrigger;

    BOOST_DESCRIBE_CLASS(MainUIAnimations, (Engine::Component), (), (), ())
};
