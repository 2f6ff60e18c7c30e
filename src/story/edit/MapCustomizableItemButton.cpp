/*
 * Presents one variant of an item as a button, with a selection mark and either a free or a priced
 * label.
 */
#include "story/edit/MapCustomizableItemButton.h"

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(MapCustomizableItemButton)
REGISTER_CLASS(MapCustomizableItemButton::EconomyObject, .As("MapCustomizableItemButton+EconomyObject"))

void MapCustomizableItemButton::SetSelectedMode(bool selected) {
    // Happens for deselected buttons too, so a selection pass over the whole row hides every
    // label.
    if (economyPivot) economyPivot->SetActive(false);
    bgSelected->SetActive(selected);
}

void MapCustomizableItemButton::SetEconomyMode(int cost, const std::string& itemName) {
    // Zero and negative costs count as free. A cost of 250 switches to nonFree and writes "250".
    if (free.pivot) free.pivot->SetActive(cost <= 0);
    if (nonFree.pivot) nonFree.pivot->SetActive(cost > 0);
    const EconomyObject& label = cost > 0 ? nonFree : free;
    if (label.name) label.name->SetContent(LocalizationManager::Instance()->GetText(itemName));
    if (label.cost && cost > 0) label.cost->SetContent(std::to_string(cost));
}
