#pragma once

#include "services/bundles/AssetBundleManager.h"
#include "services/state/PellwynBlackboard.h"

namespace AssetBundleManagerPackage::Runtime::AssetBundleAssetReferenceExtensions {

// What the reference means, out of the game's bundles; none when it isn't there.
template <class T>
T* As(const AssetBundleAssetReference& reference) {
    const PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    if (!blackboard || !blackboard->assetBundleManager) return nullptr;
    return blackboard->assetBundleManager->LoadAssetBundleAsset<T>(reference);
}

}  // namespace AssetBundleManagerPackage::Runtime::AssetBundleAssetReferenceExtensions
