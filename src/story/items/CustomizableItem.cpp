#include "story/items/CustomizableItem.h"

#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Routine.h"
#include "engine/physics/Collider.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/GameObjectExtensions2.h"
#include "services/UniqueId.h"
#include "services/sound/SoundManager.h"
#include "story/camera/DragableCamera.h"
#include "story/items/CustomizableItemBasicAnimation.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(CustomizableItem)

CustomizableItem* CustomizableItem::Find(const std::string& uniqueId) {
    return UniqueIdManager::Find<CustomizableItem>(uniqueId);
}

CustomizableItemData* CustomizableItem::Data() const {
    return LoadReferenced<CustomizableItemData>(dataRef);
}

Engine::Sprite* CustomizableItem::GetSkinPreview(int skinIndex) const {
    const CustomizableItemData* data = Data();
    return data && data->HasVariant(skinIndex) ? LoadReferenced<Engine::Sprite>(data->variants[skinIndex].thumbnail)
                                               : nullptr;
}

void CustomizableItem::OnCreate() {
    rendererPivot = Host()->Find("RendererPivot");
    if (!rendererPivot) return Engine::Log::Error("RendererPivot not found on " + Name());
    if (const CustomizableItemData* data = Data()) UpdateSkin(data->SelectedSkinIdx());
}

void CustomizableItem::UpdateSkin(int skinIdx) {
    // One that was never switched on shows the saved variant when it is.
    if (!rendererPivot || (skinIdx == displayingRendererIdx && currentRenderer)) return;
    if (currentRenderer) Engine::Destroy(std::exchange(currentRenderer, nullptr));
    LoadSkin(skinIdx);
    displayingRendererIdx = skinIdx;
    for (auto* collider : rendererPivot->GetAllInChildren<Engine::Collider>(true)) collider->SetEnabled(false);
}

void CustomizableItem::LoadSkin(int skinIdx) {
    const CustomizableItemData* data = Data();
    if (!data || (skinIdx >= 0 && !data->HasVariant(skinIdx))) return;
    const auto* model =
        LoadReferenced<Engine::Template>(skinIdx < 0 ? data->defaultPrefab : data->variants[skinIdx].prefab);
    if (!model) return;
    // Models are authored at their place on the map.
    currentRenderer = Engine::Instantiate(model, model->Position(), model->Rotation(), rendererPivot);
    currentRenderer->SetName(Engine::Format("{0}_{1}", Name(), skinIdx < 0 ? "default" : std::to_string(skinIdx)));
    GameObjectExtensions2::ChangeLayerRecursively(currentRenderer, rendererPivot->Layer());
}

void CustomizableItem::AddInteractionComponents() {
    const CustomizableItemData* data = Data();
    if (!rendererPivot || !data || !data->HasMultipleSkins() || !data->IsRepaired()) return;
    const MapFSM* map = MapFSM::Instance();
    auto* camera = Engine::FindFirst<DragableCamera>();
    for (auto* collider : rendererPivot->GetAllInChildren<Engine::Collider>(true)) {
        collider->SetEnabled(true);
        collider->Host()->GetOrAdd<UILongPress>()->SetEnabled(map && map->IsIn(map->stateIdle));
        collider->Host()->GetOrAdd<UIDragPasser>()->handler = camera;
    }
}

void CustomizableItem::SelectSkin(int skinIdx, bool animated, Engine::Action onComplete, bool ignoreCost,
                                  bool playAlwaysBuildAnimation) {
    CustomizableItemData* data = Data();
    if (!data) return;
    if (skinIdx == data->SelectedSkinIdx()) {
        UpdateSkin(skinIdx);
        AddInteractionComponents();
        return onComplete();
    }
    if (!ignoreCost && !data->CanPurchaseSkin(skinIdx)) return;

    const bool builds = playAlwaysBuildAnimation || (animated && !data->IsRepaired());
    UpdateSkin(skinIdx);
    data->SelectSkin(skinIdx, ignoreCost);
    const auto finish = [this, onComplete = std::move(onComplete)] {
        OnCustomized(this);
        AddInteractionComponents();
        onComplete();
    };
    const float duration = builds ? PlayBuildAnimation() : 0;
    if (duration <= 0) return finish();
    if (data->HasMultipleSkins()) SoundManager::Play(SoundEvents::MAP_BUILDING);
    Engine::After(this, duration, finish);
}

// Gives how long it takes.
float CustomizableItem::PlayBuildAnimation() {
    if (!currentRenderer) return 0;
    // It may still be hidden for the edit of the item that it stands on.
    rendererPivot->SetActive(true);
    if (auto* basic = currentRenderer->Get<CustomizableItemBasicAnimation>()) return basic->PlayBuildAnimation();

    const Engine::ClipState* longest = nullptr;
    for (auto* player : currentRenderer->GetAllInChildren<Engine::ClipPlayer>(true)) {
        const Engine::ClipState* build = player->State("Build");
        if (!build) continue;
        player->Play("Build");
        if (!longest || build->Length() > longest->Length()) longest = build;
    }
    return longest && longest->Speed() > 0 ? longest->Length() / longest->Speed() : 0;
}
