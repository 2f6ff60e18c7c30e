/*
 * Lets the player preview and settle the variant of one item. Enter remembers where to return,
 * what was saved and whether the item is a ruin, then opens the panel; while that is open, itemIdx
 * follows the variant shown. Done and Cancel both go through PlayHideAnimation, Apply and the
 * item's SelectSkin to BackToPrevState, Cancel merely with the saved index. The timer and the
 * building end later, so their callbacks compare visit to learn whether their edit is still the
 * current one.
 */
#include "story/map/MapFSMStateEdit.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "engine/Time.h"
#include "engine/input/Input.h"
#include "engine/system/Format.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "sequences/SequencePlayer.h"
#include "services/GameObjectExtensions2.h"
#include "services/outside/Analytics.h"
#include "services/sound/SoundManager.h"
#include "story/edit/MapOptionSelector.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(MapFSMStateEdit)

namespace {

constexpr float TimeToLook = 0.8f;

// "Armchair2" begins with what was chosen for "Armchair".
int StartingVariant(const CustomizableItem* item) {
    const auto* area = TransformExtensions::FindParentRecursively(item->Host(), Task::PointsOfInterestPivotName);
    if (!area) return 0;
    // Cuts just the last character, so "Armchair12" would look for "Armchair1". A twin that is
    // still a ruin or has a single look doesn't count, and the result stays 0.
    const std::string twin = item->Name().substr(0, item->Name().size() - 1);
    int variant = 0;
    for (const auto* other : area->GetAllInChildren<CustomizableItem>()) {
        const CustomizableItemData* data = other->Name() == twin ? other->Data() : nullptr;
        if (data && data->IsRepaired() && data->HasMultipleSkins()) variant = data->SelectedSkinIdx();
    }
    return variant;
}

void HideOthersCustomizableInHierarchy(const CustomizableItem* item, bool hide) {
    for (const auto* nested : item->GetAllInChildren<CustomizableItem>()) {
        // The item itself can be among those found, and its model must stay visible.
        if (nested != item && nested->rendererPivot) nested->rendererPivot->SetActive(!hide);
    }
}

void EnableButtons(const Engine::SceneObject* panel, bool enable) {
    for (auto* button : panel->GetAllInChildren<UIButtonClick>()) button->SetEnabled(enable);
}

}  // namespace

CustomizableItem* MapFSMStateEdit::ItemToEdit() const {
    return itemToEdit;
}

void MapFSMStateEdit::Enter(FSM::State* stateToReturnTo, CustomizableItem* item) {
    MapFSM* map = fsm->Get<MapFSM>();
    SoundManager::Play(SoundEvents::MUSIC_SCENE_MAP_EDIT_MODE);
    visit++;
    prevState = stateToReturnTo;
    previewChangesCount = 0;
    enterTimestamp = Engine::Time::RealNow();
    itemToEdit = item;
    cachedItemIdx = item->Data()->SelectedSkinIdx();
    isRepaired = item->Data()->IsRepaired();
    if (!isRepaired) {
        // Only a preview: nothing is saved, so cachedItemIdx and isRepaired go on describing the
        // ruin.
        item->UpdateSkin(StartingVariant(item));
        cameraHold = Match3Engine::LockHold(map->cameraInputLock);
    }
    // Read after UpdateSkin, so that the variant suggested here isn't counted as a change by the
    // player.
    itemIdx = item->DisplayingRendererIdx();
    HideOthersCustomizableInHierarchy(item, true);

    Engine::SceneObject* panel = map->editUI;
    panel->SetActive(true);
    optionSelector = panel->GetInChildren<MapOptionSelector>(true);
    optionSelector->SetCItem(item);
    btnCancel->SetActive(isRepaired);
    EnableButtons(panel, false);
    panel->Get<UIAnimations>()->PlayShowAnimation([this, panel] {
        // Events are taken only once the panel stands. WaitForALook has to follow EnableButtons,
        // which would switch the done button on again.
        SubscribeToEvents(true);
        EnableButtons(panel, true);
        if (!isRepaired) WaitForALook();
    });
}

// The button lies where the player has just tapped through a conversation: one tap too many would choose the first
// variant.
void MapFSMStateEdit::WaitForALook() {
    btnDone->Get<UIButtonClick>()->SetEnabled(false);
    Engine::After(fsm, TimeToLook, [this, ofVisit = visit] {
        // Without this test a timer from an edit that has ended could enable the button too early
        // in the next.
        if (ofVisit == visit) btnDone->Get<UIButtonClick>()->SetEnabled(true);
    });
}

// Escape is the cancel button, whenever a finger could press that.
void MapFSMStateEdit::Execute() {
    if (!Engine::Input::KeyReleased(Engine::Key::Escape) || PopupManager::Instance()->IsShowingPopups()) return;
    // PlayHideAnimation disables the cancel button as well, so a second Escape can't start another
    // hide.
    if (isRepaired && btnCancel->Get<UIButtonClick>()->Enabled()) PlayHideAnimation(cachedItemIdx);
}

void MapFSMStateEdit::Exit() {
    MapFSM* map = fsm->Get<MapFSM>();
    map->editUI->SetActive(false);
    // Already done when a button closed the panel, but needed when another state cuts the edit
    // short.
    SubscribeToEvents(false);
    if (itemToEdit) HideOthersCustomizableInHierarchy(itemToEdit, false);  // also when something else ends the edit
    SoundManager::Play(SoundEvents::MUSIC_SCENE_MAP);
    cameraHold = {};
}

void MapFSMStateEdit::SubscribeToEvents(bool subscribe) {
    if (subscribe) {
        UIButtonClick::onAnyButtonClick.Add(fsm, this, &MapFSMStateEdit::UIButtonClick_onAnyButtonClick);
        optionSelector->OnOptionChanged.Add(fsm, this, &MapFSMStateEdit::EditUI_OnOptionChanged);
        return;
    }
    UIButtonClick::onAnyButtonClick.Remove(this, &MapFSMStateEdit::UIButtonClick_onAnyButtonClick);
    if (optionSelector) optionSelector->OnOptionChanged.Remove(this, &MapFSMStateEdit::EditUI_OnOptionChanged);
}

void MapFSMStateEdit::EditUI_OnOptionChanged(MapOptionSelector*) {
    const int shown = itemToEdit->DisplayingRendererIdx();
    // Counts only real changes: if 0 is shown at first and then 1, 1 and 2 are reported, that
    // makes 2.
    if (std::exchange(itemIdx, shown) != shown) previewChangesCount++;
}

void MapFSMStateEdit::UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick*) {
    if (tag == "BtnCancel") return PlayHideAnimation(cachedItemIdx);
    if (tag != "BtnDone" || itemIdx < 0) return;
    // SelectSkin calls nobody back when the coins don't suffice, so the edit would wait for good.
    // Here it stays open under the store, and Done can be pressed again.
    if (!itemToEdit->Data()->CanPurchaseSkin(itemIdx)) return StorePopup::Show();
    PlayHideAnimation(itemIdx);
}

void MapFSMStateEdit::PlayHideAnimation(int selectedSkinIdx) {
    Engine::SceneObject* panel = fsm->Get<MapFSM>()->editUI;
    // Both steps come before the animation, or a second tap during it would apply a choice twice.
    SubscribeToEvents(false);
    EnableButtons(panel, false);
    optionSelector->HideEconomyLabels();
    panel->Get<UIAnimations>()->PlayHideAnimation([this, selectedSkinIdx] { Apply(selectedSkinIdx); });
}

void MapFSMStateEdit::Apply(int selectedSkinIdx) {
    // Logged before SelectSkin, which changes what LogChoice reads: afterwards a first choice
    // would look like a later change, and a skin just paid for would cost 0.
    if (selectedSkinIdx != cachedItemIdx) LogChoice(selectedSkinIdx);
    itemToEdit->SelectSkin(selectedSkinIdx, true, {fsm, [this, ofVisit = visit] { BackToPrevState(ofVisit); }});
}

void MapFSMStateEdit::LogChoice(int selectedSkinIdx) const {
    const CustomizableItemData* data = itemToEdit->Data();
    const std::string name = itemToEdit->Name();
    const auto choice = [&](int skinIdx) { return Engine::Format("{0}_{1}", skinIdx, name); };
    const int milliseconds = int((Engine::Time::RealNow() - enterTimestamp) * 1000);
    if (data->IsRepaired()) {
        return Analytics::LogEvent("changeChoice", {{"choiceEarlier", choice(cachedItemIdx)},
                                                    {"choiceLater", choice(selectedSkinIdx)},
                                                    {"choiceItem", name},
                                                    {"resourceCostSC", data->Cost(selectedSkinIdx)},
                                                    {"numberChanges", previewChangesCount},
                                                    {"msSinceOpenChoice", milliseconds}});
    }
    SequencePlayer* cutScene = fsm->Get<MapFSM>()->animationsSequencePlayer;
    // With a single variant there was no choice to report, and without a running graph there is no
    // cut-scene to attach it to.
    if (!data->HasMultipleSkins() || !cutScene->CurrentGraph()) return;
    cutScene->EnqueueEvent("firstChoice", {{"taskChoice", choice(selectedSkinIdx)},
                                           {"numberChanges", previewChangesCount},
                                           {"msSinceOpenChoice", milliseconds}});
}

void MapFSMStateEdit::BackToPrevState(int ofVisit) {
    Engine::Resources::ReleaseUnused();
    MapFSM* map = fsm->Get<MapFSM>();
    // By the time the building ends, the map may be in another state or in a later edit, which
    // must not be pulled back to prevState.
    if (ofVisit == visit && map->IsIn(*this)) map->ChangeState(*prevState);
}
