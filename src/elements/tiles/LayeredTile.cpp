/*
 * Runs the base destruction first, then reports the health that stands after it and, at exactly
 * one, frees the tile to move as an ordinary one.
 */
#include "elements/tiles/LayeredTile.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(LayeredTile)

void LayeredTile::BoardElementDestroy(bool destroyGO) {
    DefaultTile::BoardElementDestroy(destroyGO);
    NotifyLayerDestroyed();
    RestoreTileState();
}

void LayeredTile::NotifyLayerDestroyed() {
    OnTileLayerDestroyed(this, health);
}

void LayeredTile::RestoreTileState() {
    if (health != 1) return;
    owner = nullptr;
    SetMoveEnabled(true);
    SetTileType(Types::TileType::NORMAL);
    isUserMoveable = true;
}

}  // namespace Gemvale::Core::BoardElement
