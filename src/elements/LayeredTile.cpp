/*
 * Tells listeners what health a tile has left, once the base class has done its part of the
 * destruction.
 */
#include "elements/LayeredTile.h"

#include "engine/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(LayeredTile)

void LayeredTile::BoardElementDestroy(bool destroyGO) {
    DefaultTile::BoardElementDestroy(destroyGO);
    NotifyLayerDestroyed();
}

void LayeredTile::NotifyLayerDestroyed() {
    OnTileLayerDestroyed(this, health);
}

}  // namespace Gemvale::Core::BoardElement
