#pragma once

#include "services/bundles/AssetBundlesDatabase.h"

using AssetBundleManagerPackage::Runtime::AssetBundleAssetReference;

// What a reference names, from the game's bundle manager. None when the reference is empty, its bundle isn't there, or
// the asset is of another kind.
Engine::Object* LoadReferenced(const AssetBundleAssetReference& reference, const Engine::ClassInfo& type);
template <class T>
T* LoadReferenced(const AssetBundleAssetReference& reference) {
    return static_cast<T*>(LoadReferenced(reference, *Engine::ClassSlot<T>::info));
}
