/*
 * Guides the player through the choice for one particular item. If it is enabled while that item
 * is edited and not yet repaired, a first pointer appears after a short wait. Choosing an option
 * replaces it with a longer wait for the second pointer, and the done button ends both.
 */
#include "story/edit/MapOptionSelectorIndicator.h"

#include "flow/uikit/buttons/UIButtonClick.h"
#include "story/edit/MapOptionSelector.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(MapOptionSelectorIndicator)

void MapOptionSelectorIndicator::OnEnable() {
    // Clears the remains of an earlier run before the conditions are checked, so that both
    // pointers stay off for other items.
    Stop();
    const MapFSM* map = MapFSM::Instance();
    const CustomizableItem* item = map && map->IsIn(map->stateEdit) ? map->stateEdit.ItemToEdit() : nullptr;
    if (!item || item->Name() != "Yard_Benches" || item->Data()->IsRepaired()) return;
    optionSelector = map->editUI->GetInChildren<MapOptionSelector>(true);
    optionSelector->OnOptionChanged.Add(this, &MapOptionSelectorIndicator::OnOptionChanged);
    UIButtonClick::onAnyButtonClick.Add(this, &MapOptionSelectorIndicator::OnButton);
    activateCoroutine = Engine::StartRoutine(this, PointAtOptions());
}

void MapOptionSelectorIndicator::OnDisable() {
    // OnEnable may have returned before it found a selector.
    if (optionSelector) optionSelector->OnOptionChanged.Remove(this, &MapOptionSelectorIndicator::OnOptionChanged);
    UIButtonClick::onAnyButtonClick.Remove(this, &MapOptionSelectorIndicator::OnButton);
    activateCoroutine.Stop();
}

Engine::Routine MapOptionSelectorIndicator::PointAtOptions() {
    co_await Engine::Seconds(0.6f);
    pivot->SetActive(true);
}

Engine::Routine MapOptionSelectorIndicator::PointAtDone() {
    co_await Engine::Seconds(5);
    doneArrow->SetActive(true);
}

void MapOptionSelectorIndicator::OnOptionChanged(MapOptionSelector*) {
    // A choice within the first 0.6 seconds is ignored, and later ones don't restart the five
    // seconds, as the pivot is hidden by then.
    if (!pivot->ActiveSelf()) return;
    pivot->SetActive(false);
    activateCoroutine = Engine::StartRoutine(this, PointAtDone());
}

void MapOptionSelectorIndicator::OnButton(const std::string& tag, UIButtonClick*) {
    if (tag == "BtnDone") Stop();
}

void MapOptionSelectorIndicator::Stop() {
    // A routine still waiting would otherwise show its pointer after this.
    activateCoroutine.Stop();
    pivot->SetActive(false);
    doneArrow->SetActive(false);
}
