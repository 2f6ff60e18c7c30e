/*
 * Takes a barrel's hoops off one per call, in list order, passing over rings that are gone or
 * already inactive; once none is left, a call does nothing.
 */
#include "content/views/SpawnSpecialBarrel.h"

#include "engine/objects/Scene.h"
#include "services/GameObjectExtensions2.h"

REGISTER_CLASS(SpawnSpecialBarrel)

void SpawnSpecialBarrel::HideBarrelRing() {
    for (std::size_t i = 0; i < rings.size(); i++) {
        if (!rings[i] || !rings[i]->ActiveSelf()) continue;
        // The effects may be fewer than the rings or have gaps; such a ring vanishes without one.
        if (i < effectsDestroyBarrel.size() && effectsDestroyBarrel[i]) {
            Engine::SceneObject* effect =
                Engine::Instantiate(effectsDestroyBarrel[i], Host()->Parent() ? Host()->Parent() : Host());
            effect->SetPosition(rings[i]->Position());
        }
        rings[i]->SetActive(false);
        return;
    }
}
