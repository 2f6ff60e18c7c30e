/*
 * Finds the entry of a power-up and puts a new copy of its particles under the given parent.
 */
#include "content/play/PowerUpsAndBoostersParticles.h"

#include <algorithm>

#include "engine/objects/Scene.h"

REGISTER_CLASS(PowerUpsAndBoostersParticles)
REGISTER_CLASS(PowerUpsAndBoostersParticles::Entry, .As("PowerUpsAndBoostersParticles+Entry"))

void PowerUpsAndBoostersParticles::PlayParticles(PowerupType type, Engine::SceneObject* parent) const {
    // The first entry of a type wins. A type without an entry, or with no particles set, shows
    // nothing.
    const auto found = std::ranges::find(pubParticles, type, &Entry::pubType);
    if (found != pubParticles.end() && found->goParticles) Engine::Instantiate(found->goParticles, parent);
}
