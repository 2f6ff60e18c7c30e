/*
 * Puts a nest on each child of waspsPivot and counts them down as Wasps reports them destroyed;
 * the last one ends the activity and wins a second later. The player can work the hose by hand, or
 * click a nest, which aims the hose and runs it by itself until a nest has gone. PrepareToShow
 * must come first, as it finds the hose and the nests that the other methods use.
 */
#include "minigames/RemoveTheWaspsMinigame.h"

#include "engine/register/Register.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/HoseRotator.h"
#include "minigames/Wasps.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundEvents.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(RemoveTheWaspsMinigame)

using enum HoseRotator::HosePower;

void RemoveTheWaspsMinigame::PrepareToShow() {
    hoseRotator = GetInChildren<HoseRotator>();
    // The intro is still to come, and the hose must not answer to touches before StartActivity.
    hoseRotator->SetEnabled(false);
    wspBtn.clear();
    for (Engine::SceneObject* place : waspsPivot->Children()) {
        Engine::SceneObject* nest = Engine::Instantiate(waspObject, place);
        TransformExtensions::PositionOnParent(nest, place);
        wspBtn.push_back({place, nest->GetInChildren<UIButtonClick>()});
    }
    nObjectives = int(wspBtn.size());
    Wasps::OnWaspDestroyed.Add(this, &RemoveTheWaspsMinigame::OnNestRemoved);
}

void RemoveTheWaspsMinigame::StartActivity() {
    SoundManager::Play(SoundEvents::MAP_WASPS_ON);
    hoseRotator->SetEnabled(true);
}

void RemoveTheWaspsMinigame::UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) {
    const auto nest = std::ranges::find_if(wspBtn, [&](const WaspButtons& one) { return one.waspButton == button; });
    if (id != "WaspMiniGameBeeClick" || nest == wspBtn.end()) return;
    // Only x is changed, to bring the hose into line with the nest.
    Engine::MoveWorldX(hoseRotator->hoseTransform, nest->pivot->Position().x, 0.3f);
    Engine::RotateTo(hoseRotator->hoseTransform, Engine::Zero, 0.3f);  // a leaning jet would miss
    hoseRotator->SetHosePower(MaxPower);
}

void RemoveTheWaspsMinigame::OnNestRemoved() {
    nObjectives--;
    // An automatic jet stops after each nest, so the next one needs another click. A hose worked
    // by hand runs on until the last nest.
    if (hoseRotator->autoMode || nObjectives <= 0) hoseRotator->SetHosePower(MinPower);
    if (nObjectives > 0) return;
    EndActivity();
    WinAfter(1);
}

// Comes twice after a win, from OnNestRemoved and again when the panel hides, so each step here
// has to bear repetition. After a skip in mid-game it comes once.
void RemoveTheWaspsMinigame::EndActivity() {
    // The event belongs to no single game, so this one has to take itself off before it is
    // destroyed.
    Wasps::OnWaspDestroyed.RemoveAll(this);
    if (hoseRotator) hoseRotator->SetEnabled(false);
    SoundManager::Play(SoundEvents::MAP_HOE_OFF);
    SoundManager::Play(SoundEvents::MAP_WASPS_OFF);
}

Engine::SceneObject* RemoveTheWaspsMinigame::ItemTransformToHighlight() {
    return hoseRotator->hoseTransform;
}
