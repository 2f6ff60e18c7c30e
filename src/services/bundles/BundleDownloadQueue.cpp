/*
 * Downloads the missing ones of a set of bundles into the manager's cache. Start collects them,
 * GetAssetBundlesSize fills in unknown sizes, DownloadBundles checks the disk space, and
 * CheckDownloadQueue starts the requests. A bundle goes from queue to inProgress, and from there
 * to completed, to failed or back to queue; each outcome leads to CheckDownloadQueue again, which
 * finishes when queue and inProgress are both empty. A running download ends through End, which
 * resets the object before it calls back. Beside this, one routine reports progress and another
 * watches for stalls and raises the number of parallel requests.
 */
#include "services/bundles/BundleDownloadQueue.h"

#include <algorithm>
#include <utility>

#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/bundles/AssetBundleManagerCertificateHandler.h"
#include "services/bundles/AssetBundleManagerUtils.h"

namespace AssetBundleManagerPackage::Runtime {

// The counts are bundles but the percentage goes by bytes, so one of two bundles can stand beside
// 90 percent.
std::string BundleDownloadProgressData::ToString() const {
    return Engine::Format("{0}/{1} {2:P0}", currentDownload, totalDownloads, CurrentProgress());
}

void BundleDownloadQueue::Start(const std::string& uri, const std::vector<std::string>& names, bool launchWatchdog,
                                Engine::Action onComplete, DownloadErrorCallback onError,
                                MissingBytesCallback onNoDiskSpace, DownloadProgressCallback onProgress) {
    // The refusal goes to the new caller's onError; the running download keeps its own callbacks.
    if (downloadingBundles) {
        onError({}, {}, DownloadErrorContext::AlreadyDownloading);
        return;
    }
    std::vector<std::string> missing = manager->CalculateBundlesToDownload(names);
    // Must be set before the sizes are asked for, because their answers are ignored while it is
    // false.
    downloadingBundles = true;
    baseUriToDownload = uri;
    downloadBundlesComplete = std::move(onComplete);
    downloadBundlesError = std::move(onError);
    noDiskSpaceAvailable = std::move(onNoDiskSpace);
    downloadProcess = std::move(onProgress);
    GetAssetBundlesSize(std::move(missing), 0, launchWatchdog);
}

// Queues the names from next onwards. An unknown size stops the loop for a request, whose answer
// resumes at next + 1. With sizes 5, 0 and 7, the first two are queued, the second is asked for,
// and its answer goes on with the third.
void BundleDownloadQueue::GetAssetBundlesSize(std::vector<std::string> names, std::size_t next, bool launchWatchdog) {
    for (; next < names.size(); next++) {
        const std::string& name = names[next];
        const AssetBundleData& data = *manager->AssetBundlesDatabase().FindBundle(name);
        auto bundle = std::make_shared<AssetBundleDownloadData>(
            AssetBundleDownloadData{AssetBundleManagerUtils::GetBundleURI(baseUriToDownload, name), name, data.Hash(),
                                    data.CRC(), data.Size()});
        queue.push_back(bundle);
        if (data.Size() > 0) continue;

        const Engine::Ref<AssetBundleManager> alive = manager;
        sizeRequest = AssetBundleManagerUtils::GetFileSize(
            bundle->assetBundleURI, manager->AssetBundlesDatabase().AssetBundlesRemoteBaseUri(),
            manager->AssetBundlesDatabase().HTTPSCertPublicKey(), manager->allDownloadStalledTimeout,
            [=, this](std::optional<std::int64_t> size) {
                // The manager is tested first, so that no member is read once it is gone.
                if (!alive || !downloadingBundles) return;
                sizeRequest = nullptr;
                // Comes before the test of the size, so that an abort isn't reported as a size
                // that can't be determined.
                if (abortingBundlesDownload) return EndWithError(DownloadErrorContext::DownloadAborted);
                if (!size) return EndWithError(DownloadErrorContext::CantDetermineBundleSize);
                bundle->assetBundleSize = *size;
                GetAssetBundlesSize(names, next + 1, launchWatchdog);
            });
        return;
    }
    DownloadBundles(launchWatchdog);
}

void BundleDownloadQueue::DownloadBundles(bool launchWatchdog) {
    // Nothing to fetch is a success: failed is empty, so the completion callback is called.
    if (queue.empty()) return FinishDownloads();
    for (const auto& bundle : queue) {
        // The server names the sizes; beyond this one, which no device has room for, their sum could overflow.
        constexpr std::int64_t largestSize = std::int64_t(1) << 44;
        // A negative size becomes 0. At the limit of 2^44 bytes it would take 2^19 bundles for the
        // sum to reach 2^63.
        bundle->assetBundleSize = std::clamp<std::int64_t>(bundle->assetBundleSize, 0, largestSize);
        totalBytesToDownload += bundle->assetBundleSize;
    }
    if (const std::int64_t missing = MissingDiskSpace(); missing > 0) {
        // The callback is copied into the lambda because End clears the members before it calls.
        return End([tell = noDiskSpaceAvailable, missing] { tell(missing); });
    }
    // Counted before CheckDownloadQueue takes bundles out of the queue.
    totalDownloads = int(queue.size());
    CheckDownloadQueue();
    if (launchWatchdog) watchdogRoutine = Engine::StartRoutine(manager, TimeoutWatchdog());
    if (downloadProcess) progressRoutine = Engine::StartRoutine(manager, DownloadProgress());
}

// Positive when bytes are missing, zero or less when there is room. With 900 to download, a margin
// of 100, a factor of 1.5 and 1200 free, it gives 1500 - 1200 = 300.
std::int64_t BundleDownloadQueue::MissingDiskSpace() const {
    const float needed = float(totalBytesToDownload + manager->freeSpaceMarginBytes) * manager->freeSpaceScaleFactor;
    return std::int64_t(needed) - manager->FreeSpace();
}

// Fills the free slots: with 5 waiting, 1 running and a limit of 3, it starts 2. During an abort
// it starts nothing and waits for the last running request to answer; then the bundles still
// waiting become failed ones, which empties the queue and lets the download finish.
void BundleDownloadQueue::CheckDownloadQueue() {
    if (abortingBundlesDownload && inProgress.empty()) {
        for (const auto& bundle : std::exchange(queue, {})) {
            bundle->DownloadAborted();
            failed.push_back(bundle);
        }
    }
    while (!abortingBundlesDownload && !queue.empty() && int(inProgress.size()) < currentConcurrentDownloads) {
        const auto bundle = queue.front();
        queue.pop_front();
        DownloadAssetBundle(bundle);
    }
    if (queue.empty() && inProgress.empty()) FinishDownloads();
}

void BundleDownloadQueue::FinishDownloads() {
    if (lacksRoom && !abortingBundlesDownload) {
        // A write has failed, so at least one byte is reported even if the calculation finds room:
        // -500 becomes 1.
        const std::int64_t missing = std::max<std::int64_t>(MissingDiskSpace(), 1);
        return End([tell = noDiskSpaceAvailable, missing] { tell(missing); });
    }
    // An abort that came too late to stop anything leaves failed empty and still counts as
    // complete.
    if (failed.empty()) return End([tell = downloadBundlesComplete] { tell(); });
    EndWithError(abortingBundlesDownload ? DownloadErrorContext::DownloadAborted : DownloadErrorContext::Network);
}

void BundleDownloadQueue::EndWithError(DownloadErrorContext context) {
    // Progress and errors are gathered here because End clears the lists they come from.
    const BundleDownloadProgressData progress = context == DownloadErrorContext::CantDetermineBundleSize
                                                    ? BundleDownloadProgressData()
                                                    : CalculateDownloadProgress();
    std::vector<BundleDownloadErrorData> errors;
    for (const auto& bundle : failed) {
        errors.push_back({bundle->assetBundleURI, bundle->assetBundleName, bundle->assetBundleSize,
                          bundle->failedDownload + 1, bundle->error});
    }
    End([tell = downloadBundlesError, progress, errors, context] { tell(progress, errors, context); });
}

// Whoever is told may begin the next download inside the call.
void BundleDownloadQueue::End(const std::function<void()>& tell) {
    // The routines are stopped while their handles still exist. The fresh object that replaces
    // this one also puts the limit of parallel requests back to 1.
    progressRoutine.Stop();
    watchdogRoutine.Stop();
    AssetBundleManager* const owner = manager;
    *this = BundleDownloadQueue(owner);
    tell();
}

void BundleDownloadQueue::DownloadAssetBundle(const std::shared_ptr<AssetBundleDownloadData>& bundle) {
    bundle->SetWebRequest(Engine::WebRequest::Get(bundle->assetBundleURI));
    bundle->webRequest->SetCertificateHandler(
        AssetBundleManagerCertificateHandler::For(manager->AssetBundlesDatabase().HTTPSCertPublicKey()));
    // Large bundles get the time they need at the slowest accepted rate, which is the divisor and
    // mustn't be zero. At 50 KB/s, 10,485,760 bytes give 204 seconds; a small bundle gets at least
    // allDownloadStalledTimeout.
    const std::int64_t secondsAtSlowest = bundle->assetBundleSize / (manager->connectionTimeoutMinKBPS * 1024);
    bundle->webRequest->SetTimeout(int(std::max<std::int64_t>(manager->allDownloadStalledTimeout, secondsAtSlowest)));
    bundle->webRequest->SetLargestAnswer(bundle->assetBundleSize);
    // Entered in both collections before sending, since OnAnswer takes it out of them.
    inProgress.push_back(bundle);
    timeoutWatchdogProgress[bundle->webRequest.get()] = 0;
    bundle->webRequest->Send([this, bundle, alive = Engine::Ref<AssetBundleManager>(manager)](Engine::WebRequest&) {
        if (alive) OnAnswer(bundle);
    });
}

void BundleDownloadQueue::OnAnswer(const std::shared_ptr<AssetBundleDownloadData>& bundle) {
    // The bundle gives up its request and leaves inProgress together, because
    // CalculateDownloadProgress reads the request of each bundle in that list. The local pointer
    // keeps the request alive until its body is stored. Leaving the list also frees the slot for
    // the next bundle.
    const auto request = std::exchange(bundle->webRequest, nullptr);
    std::erase(inProgress, bundle);
    timeoutWatchdogProgress.erase(request.get());
    if (request->HasFailed()) return BundleDownloadError(bundle, request->Error());

    Engine::BundleCache& cache = manager->Cache();
    const std::string& name = bundle->assetBundleName;
    const auto outcome = cache.Store(name, bundle->assetbundleHash, request->Body(), bundle->crc);
    // Refused content counts as a failed attempt and may be fetched again, unlike a failed write,
    // which ends the whole download.
    if (outcome == Engine::BundleCache::Outcome::Refused) {
        return BundleDownloadError(bundle, "What came isn't the bundle");
    }
    if (outcome == Engine::BundleCache::Outcome::NotWritten) return GiveUpForLackOfRoom(bundle);
    // An older one that is open is still read from; it expires.
    if (!manager->IsAssetBundleLoaded(name)) cache.DeleteOtherVersions(name, bundle->assetbundleHash);
    BundleDownloadCompleted(bundle);
}

// The others would find no room either.
void BundleDownloadQueue::GiveUpForLackOfRoom(const std::shared_ptr<AssetBundleDownloadData>& bundle) {
    // Set before the other requests are aborted, so that their failures go to failed and not back
    // into the queue.
    lacksRoom = true;
    bundle->DownloadFailed("It can't be written");
    failed.push_back(bundle);
    queue.clear();
    for (const auto& other : inProgress) other->webRequest->Abort();
    // Requests that haven't answered yet keep the download open; the last answer ends it.
    CheckDownloadQueue();
}

void BundleDownloadQueue::BundleDownloadCompleted(const std::shared_ptr<AssetBundleDownloadData>& bundle) {
    // Added first so that the report includes it. CheckDownloadQueue comes last, as it may end the
    // download and clear everything.
    completed.push_back(bundle);
    downloadProcess(CalculateDownloadProgress());
    CheckDownloadQueue();
}

void BundleDownloadQueue::BundleDownloadError(const std::shared_ptr<AssetBundleDownloadData>& bundle,
                                              const std::string& error) {
    bundle->DownloadFailed(error);
    // With maxDownloadRetires at 3, the first three failures put the bundle at the back of the
    // queue and the fourth gives it up.
    if (abortingBundlesDownload || lacksRoom || bundle->failedDownload > manager->maxDownloadRetires) {
        failed.push_back(bundle);
    } else {
        queue.push_back(bundle);
    }
    CheckDownloadQueue();
}

void BundleDownloadQueue::Abort() {
    if (!downloadingBundles || abortingBundlesDownload) return;
    // Set before the requests are aborted, so that their answers don't queue the bundles again.
    // The error callback comes later, from those answers.
    abortingBundlesDownload = true;
    Engine::Log::Error(Engine::Format("Aborting {0} downloads", int(inProgress.size())));
    if (sizeRequest) sizeRequest->Abort();
    for (const auto& bundle : inProgress) bundle->webRequest->Abort();
}

// The requests go on and still fill the cache. Without the watchdog, though, a stall no longer
// aborts them and the number of parallel requests stays as it is.
void BundleDownloadQueue::Silence() {
    progressRoutine.Stop();
    watchdogRoutine.Stop();
    downloadBundlesComplete = {};
    downloadBundlesError = {};
    noDiskSpaceAvailable = {};
    downloadProcess = {};
}

// Bytes of a failed attempt drop out again, so the current progress can fall. With 300 bytes
// completed, 50 arriving and 1000 in total, the two ratios are 0.30 and 0.35.
BundleDownloadProgressData BundleDownloadQueue::CalculateDownloadProgress() const {
    BundleDownloadProgressData progress;
    progress.currentDownload = int(completed.size());
    progress.totalDownloads = totalDownloads;
    for (const auto& bundle : completed) progress.completedBytesDownloaded += bundle->assetBundleSize;
    progress.currentBytesDownloaded = progress.completedBytesDownloaded;
    for (const auto& bundle : inProgress) progress.currentBytesDownloaded += bundle->webRequest->BytesReceived();
    progress.totalBytesToDownload = totalBytesToDownload;
    return progress;
}

Engine::Routine BundleDownloadQueue::DownloadProgress() {
    while (downloadingBundles) {
        downloadProcess(CalculateDownloadProgress());
        co_await Engine::Seconds(manager->downloadStatusUpdateTime);
    }
}

Engine::Routine BundleDownloadQueue::TimeoutWatchdog() {
    // Both counters last from tick to tick, and a tick is about a second.
    int stalledTicks = 0, calmTicks = 0;
    while (true) {
        co_await Engine::Seconds(1);
        if (!downloadingBundles || abortingBundlesDownload) co_return;
        WatchOnce(stalledTicks, calmTicks);
    }
}

// A tick is stalled when no request has received anything since the last one, and calm when each
// has. If only some have, stalledTicks returns to 0 and calmTicks keeps its value. A request still
// waiting for its first byte counts as stalled.
void BundleDownloadQueue::WatchOnce(int& stalledTicks, int& calmTicks) {
    int stalled = 0;
    for (auto& [request, bytes] : timeoutWatchdogProgress) {
        const std::int64_t received = request->BytesReceived();
        if (received == bytes) stalled++;
        bytes = received;
    }
    if (stalled == int(timeoutWatchdogProgress.size())) {
        stalledTicks++;
        calmTicks = 0;
    } else {
        stalledTicks = 0;
        if (stalled == 0 && currentConcurrentDownloads < manager->maxConcurrentDownloads) calmTicks++;
    }
    // With a timeout of 30, the 31st stalled tick in a row aborts.
    if (stalledTicks > manager->allDownloadStalledTimeout) {
        if (manager->abortDownloadsAfterAllDownloadStalled) Abort();
    } else if (calmTicks == manager->addNewConcurrentDownloadDelay && currentConcurrentDownloads < int(queue.size())) {
        calmTicks = 0;
        currentConcurrentDownloads++;
        CheckDownloadQueue();
    }
}

}  // namespace AssetBundleManagerPackage::Runtime
