#include "services/bundles/RequiredAssetBundlesChecker.h"

#include "engine/Register.h"

REGISTER_CLASS(RequiredAssetBundlesChecker)

void RequiredAssetBundlesChecker::Check(Engine::Action onFinish) {
    onFinish();
}

void RequiredAssetBundlesChecker::Cancel(Engine::Action onCancel) {
    onCancel();
}
