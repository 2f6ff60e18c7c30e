/*
 * Takes a loading screen through one content check at a time and shows its text and progress.
 * Check subscribes to the downloader, then starts its Init or, if that is done, goes straight to
 * CheckRemoteContent. The downloader's events lead from the local phase to the remote one and on
 * to OnFinish, while errors lead to a delayed retry. A filled onDone marks a check as running;
 * Check and the retries both go by it.
 */
#include "services/bundles/RequiredAssetBundlesChecker.h"

#include <cmath>
#include <utility>

#include "engine/register/Register.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/ProgressWidget.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(ProgressWidget)
REGISTER_CLASS(RequiredAssetBundlesChecker)

static constexpr float SecondsBeforeRetry = 2;

void RequiredAssetBundlesChecker::OnCreate() {
    if (loadingText) loadingText->SetContent("");
    if (!progressBar) return;
    progressBar = GetInChildren<ProgressWidget>(true);
    if (progressBar) progressBar->Host()->SetActive(false);
}

void RequiredAssetBundlesChecker::OnDestroy() {
    Unsubscribe();
}

void RequiredAssetBundlesChecker::Subscribe() {
    // Removing the handlers first keeps them from being registered twice.
    Unsubscribe();
    AssetBundleDownloader& downloader = AssetBundleDownloader::Instance();
    downloader.OnCompleted.Add(this, &RequiredAssetBundlesChecker::OnCompleted);
    downloader.OnProgress.Add(this, &RequiredAssetBundlesChecker::OnProgress);
    downloader.OnError.Add(this, &RequiredAssetBundlesChecker::OnError);
}

void RequiredAssetBundlesChecker::Unsubscribe() {
    AssetBundleDownloader& downloader = AssetBundleDownloader::Instance();
    downloader.OnCompleted.Remove(this, &RequiredAssetBundlesChecker::OnCompleted);
    downloader.OnProgress.Remove(this, &RequiredAssetBundlesChecker::OnProgress);
    downloader.OnError.Remove(this, &RequiredAssetBundlesChecker::OnError);
}

void RequiredAssetBundlesChecker::Check(Engine::Action onFinish) {
    if (onDone) {
        Engine::Log::Error("There is already a download in progress, please abort first");
        return;
    }
    // The callback and the handlers are in place before Init, so that none of its events is
    // missed.
    onDone = std::move(onFinish);
    Subscribe();
    if (AssetBundleDownloader::Instance().IsAssetBundleManagerInitialized()) {
        CheckRemoteContent();
    } else {
        ShowText("LOADING");
        AssetBundleDownloader::Instance().Init();
    }
}

void RequiredAssetBundlesChecker::CheckRemoteContent() {
    if (AssetBundleDownloader::Instance().IsBundleDownloadRequired()) {
        // Stays on through retries until OnFinish switches it off.
        Engine::Device::Current().KeepAwake(true);
        ShowText("DOWNLOADING");
    } else {
        // Only a bar that is already visible is filled; a check with nothing to fetch doesn't
        // bring one up.
        if (progressBar && progressBar->Host()->ActiveSelf()) ShowProgress(Phase::ProcessingRemoteBundles, 1);
        // The download call below is made in this case too, and its events mustn't finish the
        // check a second time. Finishing waits for the next frame, so onFinish isn't called from
        // inside Check.
        Unsubscribe();
        MonoBehaviorExtensions::DoOnNextFrame(this, {this, [this] { OnFinish(true); }});
    }
    AssetBundleDownloader::Instance().DownloadRemoteBundles();
}

void RequiredAssetBundlesChecker::OnFinish(bool success) {
    Unsubscribe();
    Engine::Device::Current().KeepAwake(false);
    // Both callbacks are taken out before one is called, so that a new Check can begin inside it.
    // The other is dropped.
    const Engine::Action done = std::exchange(onDone, {}), cancelled = std::exchange(onCancel, {});
    success ? done() : cancelled();
}

void RequiredAssetBundlesChecker::OnCompleted(Phase phase) {
    phase == Phase::ProcessingLocalBundles ? CheckRemoteContent() : OnFinish(true);
}

void RequiredAssetBundlesChecker::OnProgress(Phase phase, float progress) {
    if (phase == Phase::ProcessingLocalBundles) ShowText("LOADING");
    ShowProgress(phase, progress);
}

void RequiredAssetBundlesChecker::OnError(Phase phase, const std::string& error, float, bool cancelled) {
    if (phase == Phase::ProcessingLocalBundles) {
        ShowError(ErrorType::Generic, &RequiredAssetBundlesChecker::RetryInit);
        return;
    }
    // A download that ended itself, since nothing came any more, is one that failed.
    if (cancelled && onCancel) return OnFinish(false);
    const bool isConnection = error == AssetBundleDownloader::ConnectionError;
    // Remembers how full the bar was, so that the next attempt fills only the rest instead of
    // starting from nothing.
    if (isConnection && progressBar) beforeFiledDownload = progressBar->CachedRatio();
    ShowError(isConnection ? ErrorType::Download : ErrorType::Generic,
              &RequiredAssetBundlesChecker::CheckRemoteContent);
}

// Trying again waits a moment, in which the player can leave instead. It is never done inside the call that has just
// failed: without a popup to wait for, it would fail again at once, for ever.
void RequiredAssetBundlesChecker::ShowError(ErrorType type, void (RequiredAssetBundlesChecker::*retry)()) {
    // The check may have been cancelled during the wait; onDone is empty then, and nothing is
    // retried.
    const Engine::Action again{this, [this, retry] {
                                   if (onDone) (this->*retry)();
                               }};
    const auto retryLater = [this, again] { MonoBehaviorExtensions::DoAfterSeconds(this, SecondsBeforeRetry, again); };
    // With a popup the delay starts when the popup is done, otherwise at once.
    if (infoErrors) return infoErrors->ShowInfoPopup(type, {this, retryLater});
    Engine::Log::Error("RequiredAssetBundlesChecker - no texts for errors");
    retryLater();
}

void RequiredAssetBundlesChecker::RetryInit() {
    AssetBundleDownloader::Instance().Init();
}

void RequiredAssetBundlesChecker::Cancel(Engine::Action onCancelled) {
    if (onCancel) {
        Engine::Log::Error("Downloads are already being cancelled");
        return;
    }
    onCancel = std::move(onCancelled);
    auto* manager = PellwynBlackboard::Instance()->assetBundleManager.Readable();
    // What ships with the game is copied in a moment, and needed in any case.
    if (AssetBundleDownloader::Instance().IsAssetBundleManagerInitialized() && manager->DownloadingBundles()) {
        ShowText("CANCELLING");
        manager->AbortAssetBundleDownload();
    } else {
        OnFinish(false);
    }
}

void RequiredAssetBundlesChecker::ShowText(const char* key) {
    if (loadingText) loadingText->SetContent(LocalizationManager::Instance()->GetText(key));
}

// The first phase seen decides how the bar is divided. Starting with local bundles, each phase
// gets half: 0.6 of the local phase shows 30, and 0.6 of the remote one 50 + 30 = 80. Starting
// with remote bundles, that phase has the whole bar.
void RequiredAssetBundlesChecker::ShowProgress(Phase phase, float progress) {
    if (prevPhase != phase) {
        if (!prevPhase) progressRatio = phase == Phase::ProcessingRemoteBundles ? 1 : 0.5f;
        if (prevPhase == Phase::ProcessingLocalBundles) prevPhaseProgress = 0.5f;
        prevPhase = phase;
    }
    if (!progressBar) return;
    progressBar->Host()->SetActive(true);
    // After a break at 0.4, a remote phase that has the whole bar shows 0.4 + 0.6 * 0.5 = 70
    // percent when half done.
    const float filled =
        beforeFiledDownload + (1 - beforeFiledDownload) * (prevPhaseProgress + progressRatio * progress);
    progressBar->SetProgress(false, int(std::nearbyint(filled * 100)), 100);
}
