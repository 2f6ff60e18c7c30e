#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

namespace Engine {
class WebRequest;
}

namespace AssetBundleManagerPackage::Runtime {

// How far a download has come.
struct BundleDownloadProgressData {
    int currentDownload = 0;  // bundles that are there
    int totalDownloads = 0;
    std::int64_t currentBytesDownloaded = 0;    // also of bundles that are still coming
    std::int64_t completedBytesDownloaded = 0;  // of those that are there
    std::int64_t totalBytesToDownload = 0;

    // From 0 to 1.
    float CurrentProgress() const { return Part(currentBytesDownloaded); }
    float CompletedProgress() const { return Part(completedBytesDownloaded); }
    std::string ToString() const;

private:
    float Part(std::int64_t bytes) const {
        return totalBytesToDownload > 0 ? float(bytes) / float(totalBytesToDownload) : 0;
    }
};

// A bundle that didn't come.
struct BundleDownloadErrorData {
    std::string assetBundleURI;
    std::string assetBundleName;
    std::int64_t assetBundleSize = 0;
    int retries = 0;
    std::string error;
};

enum class DownloadErrorContext {
    None,
    Network,             // some bundles failed again and again
    AlreadyDownloading,  // another download runs, and goes on
    DownloadAborted,
    CantDetermineBundleSize,  // nothing was downloaded
};

// A bundle to fetch.
struct AssetBundleDownloadData {
    std::string assetBundleURI;
    std::string assetBundleName;
    std::string assetbundleHash;
    std::uint32_t crc = 0;
    std::int64_t assetBundleSize = 0;
    std::shared_ptr<Engine::WebRequest> webRequest;
    int failedDownload = 0;  // attempts
    std::string error;       // of the last one

    void SetWebRequest(std::shared_ptr<Engine::WebRequest> request) { webRequest = std::move(request); }
    void DownloadFailed(std::string why) {
        failedDownload++;
        error = std::move(why);
    }
    void DownloadAborted() { error = "Request Aborted"; }
};

using DownloadErrorCallback =
    Engine::Callback<BundleDownloadProgressData, std::vector<BundleDownloadErrorData>, DownloadErrorContext>;
using DownloadProgressCallback = Engine::Callback<BundleDownloadProgressData>;
using MissingBytesCallback = Engine::Callback<std::int64_t>;

}  // namespace AssetBundleManagerPackage::Runtime
