#pragma once

#include "elements/DefaultTile.h"

namespace Gemvale::Core::BoardElement {

// A tile under layers, whose end goals can count.
class LayeredTile : public DefaultTile {
public:
    static inline Engine::Event<LayeredTile*, int> OnTileLayerDestroyed;  // with the health that is left

    void BoardElementDestroy(bool destroyGO) override;
    virtual void NotifyLayerDestroyed();
    // With one health left it is an ordinary tile; without any it goes like all others.
    virtual void RestoreTileState();

private:
    BOOST_DESCRIBE_CLASS(LayeredTile, (DefaultTile), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement
