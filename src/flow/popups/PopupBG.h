#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"

// The dim sheet behind the popups. A click on it closes the one in front, if that allows it.
class PopupBG : public Engine::Component, public Engine::PointerClickHandler {
public:
    void OnPointerClick(const Engine::Pointer& pointer) override;

    BOOST_DESCRIBE_CLASS(PopupBG, (Engine::Component), (), (), ())
};
