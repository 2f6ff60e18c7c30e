#pragma once

#include "content/tiles/QP_BlockerTiles.h"

enum class SpecialSpawnType { SPECIAL_BOMB = 1, SPECIAL_COLUMN = 3, SPECIAL_BOMB_COLOR = 4, SPECIAL_AIRPLANE = 14 };
BOOST_DESCRIBE_ENUM(SpecialSpawnType, SPECIAL_BOMB, SPECIAL_COLUMN, SPECIAL_BOMB_COLOR, SPECIAL_AIRPLANE)

// A barrel. Once it has lost all its hoops it leaves the special tile that was in it.
class QP_SpawnerSpecialTile : public QP_LayeredBlockerTile {
public:
    SpecialSpawnType spawnType = SpecialSpawnType::SPECIAL_AIRPLANE;
    bool isSpecialBarrel = false;  // with hoops of metal
    Types::TileType tileTypeToSpawn = Types::TileType::SPECIAL_AIRPLANE;

    void InitComponent(bool forceInit) override;
    void BoardElementDestroy(bool destroyGO) override;
    void PlayDestructionEffect(AbstractDestroyElementEffect* /*effect*/, Engine::Action /*endCallback*/) override {}
    bool ShouldUseDestructionEffect() override { return true; }

private:
    BOOST_DESCRIBE_CLASS(QP_SpawnerSpecialTile, (QP_LayeredBlockerTile), (spawnType, isSpecialBarrel, tileTypeToSpawn),
                         (), ())
};
