#pragma once

#include "engine/debug/DebugOption.h"

// The options that the debug panel offers in every scene.
class DebugPanelOptions : public Engine::OptionContainer {
public:
    // The panel's own, added to it on first use.
    static DebugPanelOptions* Current();

    std::vector<Engine::DebugOption> Options() override;

private:
    std::string forcedTweaksFile = "None";
};
