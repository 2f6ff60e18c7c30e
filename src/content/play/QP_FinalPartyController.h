#pragma once

#include <map>

#include "core/UseFramework.h"
#include "elements/bonus/FinalPartyController.h"

// The game's bonus: the moves that were left rain down ever faster. When the player skips it, what it would have set
// off is counted instead.
class QP_FinalPartyController : public FinalPartyController {
public:
    Engine::Event<const std::map<TileType, int>&> OnSkipFreeFallCountCoins;

    Engine::Routine SpawnCombosPerMove() override;
    Engine::Routine BeforeFinalPartyActions() override;
    Engine::Routine SkipAction() override;

private:
    std::vector<TileColorType> tilesColorToAddWhenFinalParty;  // more colours, fewer matches by chance

    BOOST_DESCRIBE_CLASS(QP_FinalPartyController, (FinalPartyController), (), (), (tilesColorToAddWhenFinalParty))
};
