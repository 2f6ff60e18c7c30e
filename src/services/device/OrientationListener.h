#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

// A window knows no left and right: whenever it is wider than high, it lies on its left side.
enum class ScreenOrientation { Portrait, LandscapeLeft };

// Tells when the screen changes its size, and whether it now stands upright or lies.
class OrientationListener : public Engine::Component {
public:
    // Made once in a run; none when it is gone.
    static OrientationListener* Instance();

    Engine::Event<ScreenOrientation> OnOrientationChanged;

    static ScreenOrientation GetCurrentOrientation();

    void OnUpdate() override;

private:
    int screenWidth = 0;
    int screenHeight = 0;

    BOOST_DESCRIBE_CLASS(OrientationListener, (Engine::Component), (), (), ())
};
