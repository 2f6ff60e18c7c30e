/*
 * Answers from the save game which look an item has, which ones are paid for and what another
 * would cost, and writes a new choice back. The queries build on one another: IsSkinPurchased
 * rests on SelectedSkinIdx, Cost on IsSkinPurchased, and CanPurchaseSkin on Cost. Nothing is
 * cached, so a changed record shows in the next query.
 */
#include "story/items/CustomizableItemData.h"

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(CustomizableItemData)
REGISTER_CLASS(CustomizableItemData::Variant, .As("CustomizableItemData+Variant"))
REGISTER_CLASS(CustomizableItemsDB)
REGISTER_CLASS(CustomizableItemsManager)

namespace {

Savegame::CustomizedItemInfo RecordOf(const std::string& name) {
    // Uses find, since operator[] would add a record for an item that was merely asked about.
    const auto found = Savegame::Current().customizedItems.find(name);
    return found == Savegame::Current().customizedItems.end() ? Savegame::CustomizedItemInfo{} : found->second;
}

}  // namespace

int CustomizableItemData::SelectedSkinIdx() const {
    const int saved = RecordOf(Name()).selectedSkinIdx;
    if (saved < 0) return -1;
    return HasVariant(saved) ? saved : 0;
}

bool CustomizableItemData::IsSkinPurchased(int skinIdx) const {
    if (!IsRepaired()) return false;
    const auto purchased = RecordOf(Name()).purchasedSkins;
    return skinIdx == SelectedSkinIdx() || (skinIdx >= 0 && skinIdx < std::ssize(purchased) && purchased[skinIdx]);
}

int CustomizableItemData::Cost(int skinIdx) const {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    // A ruin needs its own test, because IsSkinPurchased says false for it and the first repair
    // would be charged.
    if (!tweaks || !IsRepaired() || IsSkinPurchased(skinIdx)) return 0;
    return tweaks->TryGetIntValue(Engine::Format("{0}_ChangeCost", Name()), 0);
}

bool CustomizableItemData::CanPurchaseSkin(int skinIdx) const {
    // What is free can be had with any balance: a cut-scene waits for it.
    const int price = Cost(skinIdx);
    return price <= 0 || Savegame::Current().coins >= price;
}

void CustomizableItemData::SelectSkin(int skinIdx, bool ignoreCost) {
    if (!HasVariant(skinIdx) || skinIdx == SelectedSkinIdx()) return;
    // Coins go first: once the record names this skin, Cost gives 0. The balance isn't checked
    // here, so a caller has to ask CanPurchaseSkin before.
    if (!ignoreCost) Savegame::Current().coins -= Cost(skinIdx);
    Savegame::CustomizedItemInfo& record = Savegame::Current().customizedItems[Name()];
    record.selectedSkinIdx = skinIdx;
    if (skinIdx < std::ssize(record.purchasedSkins)) record.purchasedSkins[skinIdx] = true;
    Savegame::Current().Save();
}
