#pragma once

#include "engine/objects/Component.h"

// Saves pictures of the game, named after the scene: "Game-0007.png". They lie among the player's files.
class ScreenCapture : public Engine::Component {
public:
    bool includeLevel = false;

    void TakeScreenshot();

    BOOST_DESCRIBE_CLASS(ScreenCapture, (Engine::Component), (includeLevel, TakeScreenshot), (), ())
};
