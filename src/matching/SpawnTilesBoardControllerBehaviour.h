#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Controller {

// Stands on a tile that releases others, as a box does, and says which.
class SpawnTilesBoardControllerBehaviour : public Engine::Component {
public:
    Types::TileType tileTypeToSpawn = Types::TileType::NORMAL;
    TileColorType tileColorToSpawn = TileColorType::None;

    virtual DefaultTile* GetSpawnTile();
    virtual int GetMaxInBoardTiles() { return 0; }

protected:
    Engine::Ref<DefaultTile> cachedTile;

private:
    BOOST_DESCRIBE_CLASS(SpawnTilesBoardControllerBehaviour, (Engine::Component), (tileTypeToSpawn, tileColorToSpawn),
                         (), ())
};

}  // namespace Gemvale::Core::Controller
