#include "characters/skins/SkinSetter.h"

#include "characters/animation/AnimationPlayer.h"
#include "characters/skins/SkinData.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/objects/Scene.h"
#include "services/AnimationEvents.h"
#include "services/GameObjectExtensions2.h"

REGISTER_CLASS(SkinSetter)

Engine::Renderer* SkinSetter::CurrentRenderer() const {
    return currentRenderer;
}

void SkinSetter::SetSkin(const SkinData* skinData) {
    if (currentSkinData == skinData) return;
    if (InstantiateSkin(skinData)) currentSkinData = skinData;
    currentRenderer = GetInChildren<Engine::SkinnedMeshRenderer>(true);
    Animate();
}

Engine::SceneObject* SkinSetter::InstantiateSkin(const SkinData* skinData) {
    const Engine::SceneObject* source = skinData ? skinData->SkinPrefab() : nullptr;
    if (!source) return nullptr;
    // At once: the new parts have the same names, and clips find them by those.
    for (Engine::SceneObject* old : std::vector(Host()->Children())) Engine::DestroyNow(old);

    Engine::SceneObject* body = Engine::Instantiate(source, Host());
    GameObjectExtensions2::ChangeLayerRecursively(body, Host()->Layer());
    body->SetLocalPosition(Engine::Zero);
    for (Engine::SceneObject* part : std::vector(body->Children())) part->SetParent(Host(), false);
    Host()->SetLocalScale(body->LocalScale());
    return body;
}

void SkinSetter::Animate() {
    if (!animator) {
        animator = Host()->AddComponent<Engine::StateMachine>();
        Host()->AddComponent<AnimationEvents>();
        Host()->AddComponent<AnimationPlayer>();
        return;
    }
    animator->Rebind();
    if (auto* clips = Get<Engine::ClipPlayer>()) clips->Rebind();
}
