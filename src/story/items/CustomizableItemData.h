#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "services/bundles/BundleAssets.h"
#include "services/state/PersistentDataObject.h"

// The looks of one thing of the hotel, and what the player has chosen and bought of them. The save game keeps that
// under this asset's name.
class CustomizableItemData : public PersistentDataObject {
public:
    // One of the looks between which the player chooses.
    struct Variant {
        AssetBundleAssetReference prefab;
        AssetBundleAssetReference thumbnail;

        BOOST_DESCRIBE_CLASS(Variant, (), (prefab, thumbnail), (), ())
    };

    AssetBundleAssetReference defaultPrefab;  // the ruin
    std::vector<Variant> variants;            // one or three

    bool HasVariant(int skinIdx) const { return skinIdx >= 0 && skinIdx < std::ssize(variants); }
    bool HasMultipleSkins() const { return variants.size() > 1; }

    // -1 until it is repaired. A saved variant that doesn't exist counts as the first.
    int SelectedSkinIdx() const;
    bool IsRepaired() const { return SelectedSkinIdx() >= 0; }
    bool IsSkinPurchased(int skinIdx) const;
    // In coins. The first choice is free, and so is whatever was chosen before.
    int Cost(int skinIdx) const;
    bool CanPurchaseSkin(int skinIdx) const;
    // Pays and saves.
    void SelectSkin(int skinIdx, bool ignoreCost);

    BOOST_DESCRIBE_CLASS(CustomizableItemData, (PersistentDataObject), (defaultPrefab, variants), (), ())
};

// A list of all items, for those who author them. The game doesn't read it.
class CustomizableItemsDB : public Engine::Asset {
public:
    std::vector<Engine::Ref<CustomizableItemData>> itemsData;

    BOOST_DESCRIBE_CLASS(CustomizableItemsDB, (Engine::Asset), (itemsData), (), ())
};

// Keeps that list at hand in a scene.
class CustomizableItemsManager : public Engine::Component {
public:
    Engine::Ref<CustomizableItemsDB> itemsDB;

    BOOST_DESCRIBE_CLASS(CustomizableItemsManager, (Engine::Component), (itemsDB), (), ())
};
