#pragma once

#include "core/Framework.h"

namespace Gemvale::Core::BoardElement::Effect {

// Which further effects a kind of special tile brings; one of them is drawn each time.
class SpawnEffectForTile {
public:
    Types::TileType sourceTileType = Types::TileType::NORMAL;
    std::vector<Engine::Ref<Engine::SceneObject>> effectsRandomToSpawn;

    // The entry for the first of these tiles that has one; else it stays as it was.
    void Choose(const std::vector<SpawnEffectForTile>& entries, const TileList& tiles);
    // A copy that sleeps until it is started, or none.
    AbstractDestroyElementEffect* MakeEffect() const;

    BOOST_DESCRIBE_CLASS(SpawnEffectForTile, (), (sourceTileType, effectsRandomToSpawn), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect
