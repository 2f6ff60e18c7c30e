#pragma once

#include <optional>
#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "services/bundles/AssetBundleDownloader.h"
#include "services/bundles/RequiredAssetBundlesCheckerInfoErrorSO.h"

namespace Engine {
class Text;
}
class ProgressWidget;

// Stands on a loading screen and sees to it that the content that comes next is there.
class RequiredAssetBundlesChecker : public Engine::Component {
public:
    // Calls back when the player may go on.
    void Check(Engine::Action onFinish);
    // Calls back when nothing is being fetched any more. Then the check has ended without its own callback.
    void Cancel(Engine::Action onCancel);
    // Ends the check with the one callback or the other.
    void OnFinish(bool success);

    void OnCreate() override;
    void OnDestroy() override;

private:
    using Phase = AssetBundleDownloader::Phase;
    using ErrorType = RequiredAssetBundlesCheckerInfoErrorSO::ErrorType;

    void Subscribe();
    void Unsubscribe();
    void CheckRemoteContent();
    void OnCompleted(Phase phase);
    void OnProgress(Phase phase, float progress);
    void OnError(Phase phase, const std::string& error, float progress, bool cancelled);
    void ShowError(ErrorType type, void (RequiredAssetBundlesChecker::*retry)());
    void RetryInit();
    void ShowText(const char* key);
    void ShowProgress(Phase phase, float progress);

    Engine::Ref<ProgressWidget> progressBar;
    Engine::Ref<Engine::Text> loadingText;
    Engine::Ref<RequiredAssetBundlesCheckerInfoErrorSO> infoErrors;

    std::optional<Phase> prevPhase;
    float progressRatio = 1;        // the part of the bar that belongs to this phase
    float prevPhaseProgress = 0;    // where it begins
    float beforeFiledDownload = 0;  // how full the bar was when the connection broke
    Engine::Action onDone;
    Engine::Action onCancel;

    BOOST_DESCRIBE_CLASS(RequiredAssetBundlesChecker, (Engine::Component), (), (),
                         (progressBar, loadingText, infoErrors))
};
