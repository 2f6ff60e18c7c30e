/*
 * Matches joined tiles to an entry of further effects, then makes a sleeping copy of one of them,
 * drawn at random, on each request.
 */
#include "elements/effects/SpawnEffectForTile.h"

#include <algorithm>

#include "elements/DefaultTile.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::BoardElement::Effect {

REGISTER_CLASS(SpawnEffectForTile)

void SpawnEffectForTile::Choose(const std::vector<SpawnEffectForTile>& entries, const TileList& tiles) {
    for (const auto& tile : tiles) {
        const DefaultTile* source = tile.Readable();  // joined tiles are on their way out
        // A null source matches no entry. The order of the tiles outranks that of the entries: if
        // the second entry fits the first tile, it wins over a first entry that fits the second
        // tile.
        const auto found = std::find_if(entries.begin(), entries.end(), [&](const SpawnEffectForTile& entry) {
            return source && entry.sourceTileType == source->TileType();
        });
        if (found == entries.end()) continue;
        *this = *found;
        return;
    }
}

AbstractDestroyElementEffect* SpawnEffectForTile::MakeEffect() const {
    if (effectsRandomToSpawn.empty()) return nullptr;
    const auto& source = effectsRandomToSpawn[Engine::Random::Int(0, int(effectsRandomToSpawn.size()))];
    // Checked on the original, so that no useless copy is left in the scene.
    if (!source || !source->Get<AbstractDestroyElementEffect>()) return nullptr;
    Engine::SceneObject* copy = Engine::Instantiate(source);
    copy->SetActive(false);
    return copy->Get<AbstractDestroyElementEffect>();
}

}  // namespace Gemvale::Core::BoardElement::Effect
