/*
 * Holds a cut-scene until an item has been repaired. PlayImp keeps the completion, listens to the
 * item and starts the repair, directly for a single variant or else through the map's edit state;
 * OnCustomized then calls the completion. An item that can't be found, has no data or is repaired
 * already lets the story go on at once.
 */
#include "story/items/CustomizeItemNode.h"

#include <utility>

#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "services/state/PellwynBlackboard.h"
#include "story/items/CustomizableItem.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(CustomizeItemNode)

CustomizableItem* CustomizeItemNode::ItemToRepair() const {
    CustomizableItem* item = CustomizableItem::Find(customizableItemRef);
    const CustomizableItemData* data = item ? item->Data() : nullptr;
    return data && !data->IsRepaired() ? item : nullptr;
}

void CustomizeItemNode::PlayImp(Engine::Action whenBuilt) {
    CustomizableItem* item = ItemToRepair();
    if (!item) return whenBuilt();
    onComplete = std::move(whenBuilt);
    // Must stand before SelectSkin or the edit begins, as either can lead to OnCustomized.
    item->OnCustomized.Add(this, &CustomizeItemNode::OnCustomized);
    if (!item->Data()->HasMultipleSkins()) return item->SelectSkin(0, true);
    MapFSM* map = MapFSM::Instance();
    map->ChangeState(map->stateEdit, &map->stateSequence, item);
}

void CustomizeItemNode::OnCustomized(CustomizableItem* item) {
    item->OnCustomized.Remove(this, &CustomizeItemNode::OnCustomized);
    // The member is emptied before the call, so that a completion which plays this node again can
    // store a new one.
    std::exchange(onComplete, {})();
}

// A player's save game already holds the choice, unless another version of the game has put this item behind them. A
// developer who jumps ahead sees all variants.
void CustomizeItemNode::SimulateImp() {
    CustomizableItem* item = ItemToRepair();
    if (!item) return;
    const bool isJump = PellwynBlackboard::Instance()->UsingFakeSaveGame();
    item->SelectSkin(isJump && item->Data()->HasMultipleSkins() ? Engine::Random::Int(0, 3) : 0, false, {}, true);
}
