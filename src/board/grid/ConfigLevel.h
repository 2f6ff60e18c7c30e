#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// What is allowed on one board. Stands on the board's child "ConfigLevel".
class ConfigLevel : public Engine::Component {
public:
    bool CombosEnabled = false;  // larger matches make special tiles
    bool SideMoves = false;
    bool Reshuffle = true;
    bool SpawnersEnabled = false;
    bool EnableBorders = true;
    bool EnableFinalParty = true;
    bool asksForBorderManager = true;  // as its file says; a board's template may bring one all the same

    BOOST_DESCRIBE_CLASS(ConfigLevel, (Engine::Component),
                         (CombosEnabled, SideMoves, Reshuffle, SpawnersEnabled, EnableBorders, EnableFinalParty,
                          asksForBorderManager),
                         (), ())
};

}  // namespace Gemvale::Core::Data
