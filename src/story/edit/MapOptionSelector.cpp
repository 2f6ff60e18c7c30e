/*
 * Builds a row of buttons for an item's variants and keeps the map and the notes in step with the
 * choice. Setting an item rebuilds the row and selects the variant on display. A click is matched
 * first by the item's name and then by the pressed object, whose position in options is the
 * variant's index, so that list must stay in variant order.
 */
#include "story/edit/MapOptionSelector.h"

#include <algorithm>

#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/state/LocalizationManager.h"
#include "story/edit/MapCustomizableItemButton.h"
#include "story/items/CustomizableItem.h"

REGISTER_CLASS(MapOptionSelector)

void MapOptionSelector::OnCreate() {
    // OnDisable empties the row but leaves this subscription; clicks that arrive meanwhile match
    // no option.
    UIButtonClick::onAnyButtonClick.Add(this, &MapOptionSelector::OnButton);
}

CustomizableItem* MapOptionSelector::CItem() const {
    return cItem;
}

void MapOptionSelector::SetCItem(CustomizableItem* value) {
    cItem = value;
    UpdateSelector();
}

void MapOptionSelector::UpdateSelector() {
    RemoveOptions();
    const CustomizableItemData* data = cItem ? cItem->Data() : nullptr;
    if (!data) return;
    // Ends at the first missing variant or when the children run out: three variants and five
    // children give three buttons, six variants and four children give four.
    for (int i = 0; i < Host()->ChildCount() && data->HasVariant(i); i++) {
        MapCustomizableItemButton* option = Engine::Instantiate(buttonTemplatePrefab, Host()->Child(i));
        option->Host()->SetName(cItem->Name());  // which its button takes for its id
        option->icon->SetSprite(cItem->GetSkinPreview(i));
        option->SetEconomyMode(data->Cost(i), TextKey(i));
        options.emplace_back(option);
    }
    Select(cItem->DisplayingRendererIdx());
}

void MapOptionSelector::RemoveOptions() {
    for (const auto& option : options) {
        // Passes over a button that is already gone.
        if (option) Engine::Destroy(option->Host());
    }
    options.clear();
}

void MapOptionSelector::HideEconomyLabels() {
    for (const auto& option : options) option->SetSelectedMode(false);
}

void MapOptionSelector::OnButton(const std::string& tag, UIButtonClick* button) {
    if (!cItem || !button || tag != cItem->Name()) return;
    const auto pressed =
        std::ranges::find_if(options, [&](const auto& option) { return option->Host() == button->Host(); });
    if (pressed == options.end()) return;
    const int skinIdx = int(pressed - options.begin());
    // The event comes last, so that its listeners find the notes and the item already changed.
    Select(skinIdx);
    cItem->UpdateSkin(skinIdx);
    OnOptionChanged(this);
}

// Needs an item with data; both callers make sure of the item first.
void MapOptionSelector::Select(int skinIdx) {
    for (int i = 0; i < std::ssize(options); i++) options[i]->SetSelectedMode(i == skinIdx);
    const int price = cItem->Data()->Cost(skinIdx);
    goNotesCost->SetActive(price > 0);
    notesPrice->SetContent(std::to_string(price));
    LocalizationManager* texts = LocalizationManager::Instance();
    notesItemTitle->SetContent(texts->GetText(TextKey(skinIdx)));
    notesItemLongDescription->SetContent(texts->GetText(Engine::Format("{0}_LONG_DESCRIPTION", TextKey(skinIdx))));
    notesItemImage->SetSprite(cItem->GetSkinPreview(skinIdx));
}

// For "Yard_Benches" and variant 1 this gives "YARD_BENCHES_1", and the long description adds
// "_LONG_DESCRIPTION".
std::string MapOptionSelector::TextKey(int skinIdx) const {
    return Engine::ToUpper(Engine::Format("{0}_{1}", cItem->Name(), skinIdx));
}
