/*
 * Resolves an asset reference through the blackboard's bundle manager, and gives null when the
 * reference is empty or there is no manager.
 */
#include "services/bundles/BundleAssets.h"

#include "services/bundles/AssetBundleManager.h"
#include "services/state/PellwynBlackboard.h"

Engine::Object* LoadReferenced(const AssetBundleAssetReference& reference, const Engine::ClassInfo& type) {
    if (reference.assetGUID.empty()) return nullptr;
    const auto& manager = PellwynBlackboard::Instance()->assetBundleManager;
    return manager ? manager->LoadAsset(reference, type) : nullptr;
}
