#include "board/spawning/TileSpawnerPull.h"

#include "elements/DefaultTile.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(TileSpawnerPull)

void TileSpawnerPull::OnCreate() {
    ::Singleton<TileSpawnerPull>::OnCreate();
    cachedTransform = Host();
    TilesPull.reserve(12);
}

}  // namespace Gemvale::Core::Data
