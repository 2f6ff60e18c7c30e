/*
 * Finds the entry for an error type and passes its translated texts and its image to the shared
 * showPopup function, which has to be set from elsewhere.
 */
#include "services/bundles/RequiredAssetBundlesCheckerInfoErrorSO.h"

#include <algorithm>

#include "engine/drawing/Sprite.h"
#include "engine/system/Log.h"
#include "services/state/LocalizationManager.h"

REGISTER_ENUM(RequiredAssetBundlesCheckerInfoErrorSO::ErrorType)
REGISTER_CLASS(RequiredAssetBundlesCheckerInfoErrorSO::ErrorInfo)
REGISTER_CLASS(RequiredAssetBundlesCheckerInfoErrorSO)

decltype(RequiredAssetBundlesCheckerInfoErrorSO::showPopup) RequiredAssetBundlesCheckerInfoErrorSO::showPopup;

const RequiredAssetBundlesCheckerInfoErrorSO::ErrorInfo* RequiredAssetBundlesCheckerInfoErrorSO::ErrorInfoForType(
    ErrorType type) const {
    // The first entry of a type wins. The result points into errorsInfo, so it holds only while
    // that list is unchanged.
    const auto found = std::ranges::find(errorsInfo, type, &ErrorInfo::eType);
    return found == errorsInfo.end() ? nullptr : &*found;
}

void RequiredAssetBundlesCheckerInfoErrorSO::ShowInfoPopup(ErrorType type, Engine::Action onDone) const {
    const ErrorInfo* info = ErrorInfoForType(type);
    // Without an entry or a popup, onDone is called at once, so that a caller waiting to retry
    // isn't left hanging.
    if (!info || !showPopup) {
        Engine::Log::Error("RequiredAssetBundlesCheckerInfoError - ErrorInfo not found " + Engine::NameOf(type));
        onDone();
        return;
    }
    const auto* texts = LocalizationManager::Instance();
    showPopup(texts->GetText(info->title), texts->GetText(info->message), texts->GetText(info->buttonText), info->image,
              std::move(onDone));
}
