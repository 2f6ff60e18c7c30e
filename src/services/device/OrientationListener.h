#pragma once

#include "engine/drawing/Screen.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

// Tells when the screen changes its size, and whether it now stands upright or lies.
class OrientationListener : public Engine::Component {
public:
    // Made once in a run; none when it is gone.
    static OrientationListener* Instance();

    Engine::Event<Engine::Screen::Orientation> OnOrientationChanged;

    static Engine::Screen::Orientation GetCurrentOrientation();

    void OnUpdate() override;

private:
    int screenWidth = 0;
    int screenHeight = 0;

    BOOST_DESCRIBE_CLASS(OrientationListener, (Engine::Component), (), (), ())
};
