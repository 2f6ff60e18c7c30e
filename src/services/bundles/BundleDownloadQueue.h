#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Routine.h"
#include "services/bundles/BundleDownloadData.h"

namespace AssetBundleManagerPackage::Runtime {

class AssetBundleManager;

// Fetches bundles into the manager's cache: one at a time at first, and more as long as the connection keeps up. Says
// how it ended exactly once, when it is ready for the next download.
class BundleDownloadQueue {
public:
    explicit BundleDownloadQueue(AssetBundleManager* manager) : manager(manager) {}

    void Start(const std::string& uri, const std::vector<std::string>& names, bool launchWatchdog,
               Engine::Action onComplete, DownloadErrorCallback onError, MissingBytesCallback onNoDiskSpace,
               DownloadProgressCallback onProgress);
    bool IsRunning() const { return downloadingBundles; }
    void Abort();
    void Silence();  // nobody hears of the running download any more

private:
    using DownloadList = std::vector<std::shared_ptr<AssetBundleDownloadData>>;

    void GetAssetBundlesSize(std::vector<std::string> names, std::size_t next, bool launchWatchdog);
    void DownloadBundles(bool launchWatchdog);
    std::int64_t MissingDiskSpace() const;

    void CheckDownloadQueue();
    void DownloadAssetBundle(const std::shared_ptr<AssetBundleDownloadData>& bundle);
    void OnAnswer(const std::shared_ptr<AssetBundleDownloadData>& bundle);
    void BundleDownloadCompleted(const std::shared_ptr<AssetBundleDownloadData>& bundle);
    void BundleDownloadError(const std::shared_ptr<AssetBundleDownloadData>& bundle, const std::string& error);
    void GiveUpForLackOfRoom(const std::shared_ptr<AssetBundleDownloadData>& bundle);
    void FinishDownloads();
    // Clears everything and then tells.
    void End(const std::function<void()>& tell);
    void EndWithError(DownloadErrorContext context);

    BundleDownloadProgressData CalculateDownloadProgress() const;
    Engine::Routine DownloadProgress();
    Engine::Routine TimeoutWatchdog();
    void WatchOnce(int& stalledTicks, int& calmTicks);

    AssetBundleManager* manager;
    bool downloadingBundles = false;
    bool abortingBundlesDownload = false;
    bool lacksRoom = false;  // what has come couldn't be written
    int currentConcurrentDownloads = 1;
    std::string baseUriToDownload;
    std::shared_ptr<Engine::WebRequest> sizeRequest;

    std::deque<std::shared_ptr<AssetBundleDownloadData>> queue;
    DownloadList inProgress;
    DownloadList completed;
    DownloadList failed;
    int totalDownloads = 0;
    std::int64_t totalBytesToDownload = 0;
    std::map<Engine::WebRequest*, std::int64_t> timeoutWatchdogProgress;  // bytes at the last tick

    Engine::Action downloadBundlesComplete;
    DownloadErrorCallback downloadBundlesError;
    MissingBytesCallback noDiskSpaceAvailable;
    DownloadProgressCallback downloadProcess;
    Engine::RoutineHandle progressRoutine;
    Engine::RoutineHandle watchdogRoutine;
};

}  // namespace AssetBundleManagerPackage::Runtime
