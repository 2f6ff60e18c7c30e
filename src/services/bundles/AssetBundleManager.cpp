#include "services/bundles/AssetBundleManager.h"

#include "engine/Register.h"

namespace AssetBundleManagerPackage::Runtime {

REGISTER_CLASS(AssetBundleManager)

}  // namespace AssetBundleManagerPackage::Runtime
