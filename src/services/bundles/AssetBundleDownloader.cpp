/*
 * Wraps the bundle manager in one shared downloader that turns its callbacks into events and
 * analytics. Init comes first: it makes the local bundles ready and collects the names that later
 * checks and downloads work on. DownloadRemoteBundles then decides whether a download is needed
 * now, worth doing in the background, or can be left out. Both report through the same three
 * events, told apart by their phase.
 */
#include "services/bundles/AssetBundleDownloader.h"

#include <memory>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/outside/Analytics.h"
#include "services/state/PellwynBlackboard.h"

using AssetBundleManagerPackage::Runtime::AssetBundleManager;
using AssetBundleManagerPackage::Runtime::BundleDownloadErrorData;
using AssetBundleManagerPackage::Runtime::BundleDownloadProgressData;
using AssetBundleManagerPackage::Runtime::DownloadErrorContext;

std::function<bool()> AssetBundleDownloader::isLastTaskOfDayOpen;

namespace {

std::unique_ptr<AssetBundleDownloader>& Slot() {
    // The pointer's holder is deliberately left on the heap, so it still exists while other
    // statics are destroyed at exit.
    static auto* const downloader = new std::unique_ptr<AssetBundleDownloader>();
    return *downloader;
}
// Registers a callback that drops the downloader, after which Instance() makes a new one that
// needs Init again.
const Engine::Game::Reset forgetsDownloader([] { Slot().reset(); });

AssetBundleManager& Manager() {
    // Needs a blackboard that already has its bundle manager; neither is checked here.
    return *PellwynBlackboard::Instance()->assetBundleManager;
}

Engine::Json DownloadParameters(const char* type, bool isRetry) {
    return {{"downloadType", type},
            {"environment", AssetBundleDownloader::GetReachavilityEnv()},
            {"downloadRetry", isRetry}};
}

}  // namespace

const char* AssetBundleDownloader::GetReachavilityEnv() {
    switch (Engine::Web::Reachability()) {
        case Engine::Web::Reach::Carrier:
            return "data";
        case Engine::Web::Reach::LocalNetwork:
            return "wifi";
        case Engine::Web::Reach::None:
            break;
    }
    return "unreachable";
}

AssetBundleDownloader& AssetBundleDownloader::Instance() {
    if (!Slot()) Slot() = std::make_unique<AssetBundleDownloader>();
    return *Slot();
}

void AssetBundleDownloader::Init() {
    // Whoever asks meanwhile hears the same events.
    if (isAssetBundleManagerInitialized ||
        Manager().InititalizationStatus() == AssetBundleManager::InitStatus::InProgress) {
        return;
    }
    // A false answer, such as when no server replies, still counts as initialized, because the
    // list in use remains.
    const auto onCompleted = [this](bool) {
        isAssetBundleManagerInitialized = true;
        // Collected only now, since the refresh may have put a newer list in place.
        bundlesList = Manager().GetBundlesThatStartWith({"remote/", "packedinbuild/"});
        OnCompleted(Phase::ProcessingLocalBundles);
    };
    const auto onNoDiskSpace = [this](std::int64_t) {
        // No progress is known here, which -1 tells the listeners.
        OnError(Phase::ProcessingLocalBundles, DiskSpaceError, -1, false);
    };
    const auto onProgress = [this](const BundleDownloadProgressData& progress) {
        // Once the shipped bundles are in the cache, further progress of this phase is not passed
        // on.
        if (!Manager().PackedInBuildBundlesInitialized()) {
            OnProgress(Phase::ProcessingLocalBundles, progress.CurrentProgress());
        }
    };
    Manager().Init(onCompleted, onNoDiskSpace, onProgress);
}

bool AssetBundleDownloader::AreBundlesDownloaded() const {
    return Manager().AreBundlesDonwloaded(bundlesList);
}

// A chapter has begun that doesn't ship with the game, or a single task stands before it. What ships may be old: its
// renewal keeps nobody waiting.
bool AssetBundleDownloader::IsBundleDownloadRequired() const {
    if (Manager().AreBundlesAtHand(bundlesList)) return false;
    const int chapter = Savegame::Current().currentChapter;
    // With 4 as the last shipped chapter, chapter 5 needs the download and chapter 3 doesn't;
    // chapter 4 depends on the open task.
    if (chapter != LastPackedInBuildChapter) return chapter > LastPackedInBuildChapter;
    // The hook may be unset, and calling an empty function would throw, so that counts as no.
    return isLastTaskOfDayOpen && isLastTaskOfDayOpen();
}

void AssetBundleDownloader::DownloadRemoteBundles() {
    if (!isAssetBundleManagerInitialized) {
        Engine::Log::Error("Asset Bundle Downloader is not initialized, call Init method first");
        return;
    }
    // A running download keeps its own callbacks, so a second request is dropped without an event.
    if (Manager().DownloadingBundles()) return;
    const bool required = IsBundleDownloadRequired();
    const bool isCheap = Engine::Web::Reachability() == Engine::Web::Reach::LocalNetwork;
    // An outdated shipped bundle is at hand but not downloaded: it is renewed over a local network
    // and left alone on a carrier's. Leaving here raises no event either.
    if (!required && (!isCheap || AreBundlesDownloaded())) return;

    const char* type = required ? DownloadTypeRequired : DownloadTypeBackground;
    LogDownloadStarts(type, isRetrying);
    // The type is captured as a pointer, which is fine for these constants but would not be for a
    // temporary string.
    const auto onComplete = [this, type] {
        LogDownloadCompleted(type, isRetrying);
        OnCompleted(Phase::ProcessingRemoteBundles);
    };
    const auto onError = [this, type, required](const BundleDownloadProgressData& progress,
                                                const std::vector<BundleDownloadErrorData>&,
                                                DownloadErrorContext context) {
        LogDownloadFailed(type, ConnectionError, isRetrying, progress.CurrentProgress());
        // Set after the failure is logged, so this attempt keeps its own retry mark and the next
        // required one is reported as a retry.
        isRetrying = required;
        // An aborted download carries the same error text; only the last argument tells it apart.
        OnError(Phase::ProcessingRemoteBundles, ConnectionError, progress.CurrentProgress(),
                context == DownloadErrorContext::DownloadAborted);
    };
    const auto onNoDiskSpace = [this, type](std::int64_t) {
        // Analytics get 0 as the progress here, while the event carries -1.
        LogDownloadFailed(type, DiskSpaceError, isRetrying, 0);
        OnError(Phase::ProcessingRemoteBundles, DiskSpaceError, -1, false);
    };
    const auto onProgress = [this](const BundleDownloadProgressData& progress) {
        OnProgress(Phase::ProcessingRemoteBundles, progress.CurrentProgress());
    };
    Manager().DownloadAssetBundlesToCache(bundlesList, onComplete, onError, onNoDiskSpace, onProgress);
}

void AssetBundleDownloader::LogDownloadStarts(const char* type, bool isRetry) {
    Analytics::LogEvent("downloadStarted", DownloadParameters(type, isRetry));
}

void AssetBundleDownloader::LogDownloadCompleted(const char* type, bool isRetry) {
    Analytics::LogEvent("downloadCompleted", DownloadParameters(type, isRetry));
}

void AssetBundleDownloader::LogDownloadFailed(const char* type, const char* failReason, bool isRetry, float progress) {
    Engine::Json parameters = DownloadParameters(type, isRetry);
    parameters["failedReason"] = failReason;
    parameters["downloadProgress"] = progress;
    Analytics::LogEvent("downloadFailed", parameters);
}
