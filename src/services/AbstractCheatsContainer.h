#pragma once

#include "engine/debug/DebugOption.h"

// Options for the debug panel that belong to one scene, or to one thing in it.
class AbstractCheatsContainer : public Engine::OptionContainer {
public:
    // Once a frame, while it is the scene's container.
    virtual void Update() = 0;
};
