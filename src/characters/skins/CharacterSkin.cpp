#include "characters/skins/CharacterSkin.h"

#include "characters/NightEvents.h"
#include "engine/drawing/MeshStandIn.h"

REGISTER_CLASS(CharacterSkin)

void CharacterSkin::OnStart() {
    if (!NightEvents::isNight.IsUnlocked()) OnNightEnabled(&NightEvents::isNight);
    NightEvents::isNight.OnLocked.Add(this, &CharacterSkin::OnNightEnabled);
    NightEvents::isNight.OnUnlocked.Add(this, &CharacterSkin::OnNightEnabled);
}

void CharacterSkin::OnNightEnabled(Match3Engine::LockCounter* night) {
    const Engine::Ref<Engine::Material> look = Engine::Load<Engine::Material>("characterNight");
    const Engine::SceneObject* holder = Host()->Parent() ? Host()->Parent() : Host();
    // Also the side that is turned away, and so switched off, at this moment.
    for (auto* renderer : holder->GetAllInChildren<Engine::SkinnedMeshRenderer>(true)) {
        auto materials = renderer->SharedMaterials();
        std::erase(materials, look);
        if (!night->IsUnlocked()) materials.push_back(look);
        renderer->SetMaterials(std::move(materials));
    }
}
