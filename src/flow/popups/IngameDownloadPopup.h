#pragma once

#include "flow/popups/PellwynPopup.h"

class RequiredAssetBundlesChecker;

// Fetches missing content while the player waits.
class IngameDownloadPopup : public PellwynPopup {
public:
    // The callback hears whether the content is in place.
    static void Show(Engine::Callback<bool> onClose);

    void AnimateIn(Engine::Action onDone) override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;
    void Close(bool success);

private:
    void StartCheck();

    Engine::Callback<bool> onClose;
    bool checking = false;
    Engine::Ref<RequiredAssetBundlesChecker> abChecker;

    BOOST_DESCRIBE_CLASS(IngameDownloadPopup, (PellwynPopup), (), (), ())
};
