#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "services/bundles/BundleDownloadData.h"

namespace AssetBundleManagerPackage::Runtime {
class AssetBundleManager;
}

// Fetches the game's content bundles: at once when the story can't go on without them, otherwise in the background.
class AssetBundleDownloader {
public:
    static constexpr const char* ConnectionError = "connection_error";
    static constexpr const char* DiskSpaceError = "diskSpace_error";
    static constexpr const char* DownloadTypeBackground = "background";
    static constexpr const char* DownloadTypeRequired = "required";
    static constexpr int LastPackedInBuildChapter = 4;  // the last one that ships with the game

    enum class Phase {
        ProcessingLocalBundles,   // what ships with the game is made ready
        ProcessingRemoteBundles,  // more comes from the content server
    };

    static AssetBundleDownloader& Instance();

    Engine::Event<Phase> OnCompleted;
    // With the progress that was reached, and whether somebody has stopped the download.
    Engine::Event<Phase, const std::string&, float, bool> OnError;
    Engine::Event<Phase, float> OnProgress;

    // Only the last task of the day is left, and it is open; told by the story's map.
    static std::function<bool()> isLastTaskOfDayOpen;

    void Init();
    bool IsAssetBundleManagerInitialized() const { return isAssetBundleManagerInitialized; }
    bool IsBundleDownloadRequired() const;
    bool AreBundlesDownloaded() const;
    void DownloadRemoteBundles();

    // What the analytics call the way to the internet.
    static const char* GetReachavilityEnv();
    static void LogDownloadStarts(const char* type, bool isRetry);
    static void LogDownloadCompleted(const char* type, bool isRetry);
    static void LogDownloadFailed(const char* type, const char* failReason, bool isRetry, float progress);

private:
    bool isAssetBundleManagerInitialized = false;
    bool isRetrying = false;
    std::vector<std::string> bundlesList;
};
