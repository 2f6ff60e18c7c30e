#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

// Three fingers on the screen, or F3 on a desktop, hide the cheats button and the frame rate, and bring them back.
class CheatsFingerDisabler : public Engine::Component {
public:
    static constexpr float MIN_TIME_TO_SHOW_HIDE = 1;

    static Engine::Event<bool> OnEnableCheats;  // whether they are to be shown

    int fingersToDisable = 3;

    void OnCreate() override;
    void OnUpdate() override;

private:
    float lastShowHide = 0;  // seconds since
    bool showingElements = true;

    BOOST_DESCRIBE_CLASS(CheatsFingerDisabler, (Engine::Component), (fingersToDisable), (), ())
};

// Writes the frames a second into the text on its object, while it is enabled and there is a window.
class FPSCounter : public Engine::Component {
public:
    void OnUpdate() override;
    void OnDisable() override;

private:
    int frames = 0;
    float seconds = 0;

    BOOST_DESCRIBE_CLASS(FPSCounter, (Engine::Component), (), (), ())
};
