#pragma once

#include "elements/DefaultTile.h"

namespace Gemvale::Core::BoardElement {

// Leaves a new tile behind when it is destroyed.
class BoxTile : public DefaultTile {
public:
    std::shared_ptr<Data::TileSpawnRule> spawnRule;

    void BoardElementDestroy(bool destroyGO) override;

    virtual void SpawnNewTile();

private:
    bool hasLeftTile = false;

    BOOST_DESCRIBE_CLASS(BoxTile, (DefaultTile), (spawnRule), (), ())
};

}  // namespace Gemvale::Core::BoardElement
