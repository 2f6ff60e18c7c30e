#include "content/views/QP_SpawnerSpecialTileRenderer.h"

#include <algorithm>

#include "content/views/SpawnSpecialBarrel.h"
#include "core/Debug.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(MaterialByTileType)
REGISTER_CLASS(QP_SpawnerSpecialTileRenderer)

void QP_SpawnerSpecialTileRenderer::SetInitialLayers(int layers) {
    currentBarrel = nullptr;
    for (const auto& barrel : barrels) {
        if (!barrel) continue;
        const bool fits = !currentBarrel && barrel->nLayers == layers;
        if (fits) currentBarrel = barrel;
        barrel->Host()->SetActive(fits);
    }
}

void QP_SpawnerSpecialTileRenderer::SetSpecialToSpawnImage(TileType type) {
    const auto found = std::find_if(specialsByType.begin(), specialsByType.end(),
                                    [type](const MaterialByTileType& entry) { return entry.tileType == type; });
    if (found == specialsByType.end()) {
        Gemvale::Core::Debug::LogError("[QP_SpawnerSpecialTileRenderer] Not configured material for tile type = ",
                                       type);
        return;
    }
    if (specialImg) specialImg->SetSprite(found->sprite);
}

void QP_SpawnerSpecialTileRenderer::ActivateMetalBarrel() {
    for (const auto& barrel : barrels) {
        if (!barrel) continue;
        for (std::size_t i = 0; i < std::min(barrel->rings.size(), metalVersion.size()); i++) {
            auto* ring = barrel->rings[i] ? barrel->rings[i]->Get<Engine::SpriteRenderer>() : nullptr;
            if (ring) ring->SetSprite(metalVersion[i]);
        }
    }
}

void QP_SpawnerSpecialTileRenderer::Hit(Engine::Object* /*source*/, EndCallback endCallback) {
    SoundManager::Play(SoundEvents::TILE_BARREL_HIT);
    if (currentBarrel) currentBarrel->HideBarrelRing();
    endCallback(this);
}

void QP_SpawnerSpecialTileRenderer::DestroyView(Engine::Object* /*source*/, bool /*useEffect*/,
                                                EndCallback endCallback) {
    SoundManager::Play(SoundEvents::TILE_BARREL_BREAK);
    if (currentBarrel) currentBarrel->HideBarrelRing();
    Engine::StartSequence(this).Append(Engine::ScaleTo(Host(), 0, 0.2f)).Interval(0.2f);
    if (destructionEffect) Engine::Instantiate(destructionEffect, Host()->Position(), Engine::Quaternion(1, 0, 0, 0));
    EndAfterDestroyDuration(std::move(endCallback));
}

void QP_SpawnerSpecialTileRenderer::PrepareForFlyToObjective() {
    Host()->SetLocalScale(1);
}
