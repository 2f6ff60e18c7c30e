#include "story/items/CustomizableItem.h"

#include <algorithm>
#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Routine.h"
#include "engine/physics/Collider.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/tween/Tween.h"
#include "flow/uikit/buttons/UIDrag.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/GameObjectExtensions2.h"
#include "services/UniqueId.h"
#include "services/sound/SoundManager.h"
#include "story/camera/DragableCamera.h"
#include "story/items/CustomizableItemBasicAnimation.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(CustomizableItem)

namespace {

// It goes piece by piece, in the order of its file.
void FadeAway(Engine::SceneObject* ruin, float seconds) {
    const auto cards = ruin->GetAllInChildren<Engine::MeshRenderer>();
    const float fade = std::min(seconds, 0.4f);
    const float between = (seconds - fade) / std::max(float(cards.size()) - 1, 1.0f);
    for (std::size_t i = 0; i < cards.size(); i++) Engine::Fade(cards[i], 0, fade).SetDelay(between * float(i));
    Engine::After(ruin, seconds, [ruin] { Engine::Destroy(ruin); });
}

}  // namespace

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
    if (Engine::SceneObject* ruin = TakeRuin()) FadeAway(ruin, 0.3f);
    if (currentRenderer) Engine::Destroy(std::exchange(currentRenderer, nullptr));
    LoadSkin(skinIdx);
    displayingRendererIdx = skinIdx;
    for (auto* collider : rendererPivot->GetAllInChildren<Engine::Collider>(true)) collider->SetEnabled(false);
}

// Gives the ruin, if it still stands, to whoever lets it go. Until then it is before what comes in its place.
Engine::SceneObject* CustomizableItem::TakeRuin() {
    if (displayingRendererIdx >= 0 || !currentRenderer) return nullptr;
    Engine::SceneObject* ruin = std::exchange(currentRenderer, nullptr);
    ruin->SetParent(Host());
    return ruin;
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
    const bool wasTriedOut = skinIdx == displayingRendererIdx;
    Engine::SceneObject* ruin = builds ? TakeRuin() : nullptr;
    UpdateSkin(skinIdx);
    data->SelectSkin(skinIdx, ignoreCost);
    const auto finish = [this, onComplete = std::move(onComplete)] {
        OnCustomized(this);
        AddInteractionComponents();
        onComplete();
    };
    const float duration = builds ? PlayBuildAnimation(wasTriedOut) : 0;
    if (ruin) FadeAway(ruin, duration * 0.6f);  // in the dust of the first parts
    if (duration <= 0) return finish();
    if (data->HasMultipleSkins()) SoundManager::Play(SoundEvents::MAP_BUILDING);
    Engine::After(this, duration, finish);
}

// Gives how long it takes.
float CustomizableItem::PlayBuildAnimation(bool wasTriedOut) {
    if (!currentRenderer) return 0;
    // It may still be hidden for the edit of the item that it stands on.
    rendererPivot->SetActive(true);
    if (auto* basic = currentRenderer->Get<CustomizableItemBasicAnimation>())
        return basic->PlayBuildAnimation(wasTriedOut);

    const Engine::ClipState* longest = nullptr;
    for (auto* player : currentRenderer->GetAllInChildren<Engine::ClipPlayer>(true)) {
        const Engine::ClipState* build = player->State("Build");
        if (!build) continue;
        player->Play("Build");
        if (!longest || build->Length() > longest->Length()) longest = build;
    }
    return longest && longest->Speed() > 0 ? longest->Length() / longest->Speed() : 0;
}
