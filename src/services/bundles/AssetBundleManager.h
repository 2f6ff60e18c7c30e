#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/system/BundleCache.h"
#include "services/bundles/AssetBundlesDatabase.h"
#include "services/bundles/BundleDownloadData.h"

namespace Engine {
class Bundle;
}

namespace AssetBundleManagerPackage::Runtime {

class BundleDownloadQueue;

// Gives the story its characters, chapters and pictures out of content bundles. There is one, on the global state's
// object. Until it is initialised it gives nothing.
class AssetBundleManager : public Engine::Component {
public:
    static constexpr const char* DATABASE_PERSISTENT_FOLDER = "AssetBundleInfo";
    static constexpr const char* ASSET_BUNDLE_CACHE_FOLDER = "AssetBundleCache";
    static constexpr const char* ASSETBUNDLEDATABASE_JSON_FILENAME = "AssetBundleManagerDatabase.json";
    static constexpr const char* ASSETBUNDLEDATABASE_VERSION_JSON_FILENAME = "Version";

    enum class InitStatus { NotInitialized, InProgress, Completed };

    AssetBundleManager();
    ~AssetBundleManager() override;

    std::int64_t freeSpaceMarginBytes = 5'242'880;  // that must stay free beside what is downloaded
    float freeSpaceScaleFactor = 1.1f;
    int updateDatabaseTimeout = 5;  // seconds
    int maxConcurrentDownloads = 1;
    int addNewConcurrentDownloadDelay = 3;  // seconds in which all downloads must have moved before there is one more
    float downloadStatusUpdateTime = 1;
    int connectionTimeoutMinKBPS = 16;   // the slowest connection that is waited for
    int allDownloadStalledTimeout = 15;  // seconds
    bool abortDownloadsAfterAllDownloadStalled = false;
    int maxDownloadRetires = 3;
    int cacheExpirationTimeInSeconds = 2'592'000;

    // Chooses the list of bundles, takes those that ship with the game into the cache, and asks the content server for
    // a newer list. Ends in one of the first two callbacks; the flag tells whether the server has answered.
    void Init(Engine::Callback<bool> onCompleted, MissingBytesCallback noDiskSpaceAvailable,
              DownloadProgressCallback percentageComplete);
    InitStatus InititalizationStatus() const { return inititalizationStatus; }
    bool PackedInBuildBundlesInitialized() const;
    bool IsPersistentDataInitialized() const;

    // Throws before there is one.
    const Runtime::AssetBundlesDatabase& AssetBundlesDatabase() const;
    Engine::BundleCache& Cache();
    std::string CachePath() const;
    std::string DatabaseLocalFolder() const;
    std::string DatabaseLocalPath() const;
    std::int64_t FreeSpace() const;  // for the cache, in bytes
    static bool ByteArrayCompare(std::string_view a, std::string_view b) { return a == b; }

    bool IsBundleInCache(const std::string& name) const;
    // These bundles and all that they need, without those that are there.
    std::vector<std::string> CalculateBundlesToDownload(const std::vector<std::string>& names) const;
    bool AreBundlesDonwloaded(const std::vector<std::string>& names) const;
    bool AreBundlesDonwloaded(const std::vector<AssetBundleAssetReference>& references) const;
    // The game can go on with these bundles: what is missing of them ships with it, if only in an older version.
    bool AreBundlesAtHand(const std::vector<std::string>& names) const;
    std::vector<std::string> GetBundlesThatStartWith(const std::vector<std::string>& prefixes) const;

    // Fetches what is missing of these bundles and of all that they need, from the content server unless another folder
    // is given. Ends in exactly one of the first three callbacks, possibly inside the call.
    void DownloadAssetBundlesToCache(const std::vector<std::string>& names, Engine::Action onComplete,
                                     DownloadErrorCallback onError, MissingBytesCallback noDiskSpaceAvailable,
                                     DownloadProgressCallback percentageComplete);
    void DownloadAssetBundlesToCache(const std::vector<AssetBundleAssetReference>& references,
                                     Engine::Action onComplete, DownloadErrorCallback onError,
                                     MissingBytesCallback noDiskSpaceAvailable,
                                     DownloadProgressCallback percentageComplete);
    void DownloadAssetBundlesToCache(const std::string& uri, const std::vector<std::string>& names, bool lauchWatchdog,
                                     Engine::Action onComplete, DownloadErrorCallback onError,
                                     MissingBytesCallback noDiskSpaceAvailable,
                                     DownloadProgressCallback percentageComplete);
    bool DownloadingBundles() const;
    void AbortAssetBundleDownload();

    // Takes the server's list of bundles if it is newer. Ends in exactly one callback.
    void UpdateDatabase(const std::string& uri, const std::string& versionFileName, const std::string& databaseFileName,
                        Engine::Action onCompleted, Engine::Action onError);

    // None when the bundle isn't there. It stays open, and all that it needs with it. One that ships with the game is
    // always there: while its current version isn't in the cache, the shipped one stands in.
    Engine::Bundle* LoadAssetBundle(const std::string& name);
    Engine::Object* LoadAsset(const AssetBundleAssetReference& reference, const Engine::ClassInfo& type);
    template <class T>
    T* LoadAssetBundleAsset(const AssetBundleAssetReference& reference) {
        return static_cast<T*>(LoadAsset(reference, *Engine::ClassSlot<T>::info));
    }
    template <class T>
    T* LoadAssetBundleAsset(const std::string& bundleName, const std::string& assetName,
                            const std::string& subAssetName = {}) {
        return static_cast<T*>(LoadAsset(bundleName, assetName, subAssetName, *Engine::ClassSlot<T>::info));
    }
    // The name under which the scene can then be loaded; empty when there is none.
    std::string LoadAssetBundleScene(const AssetBundleAssetReference& reference);
    std::string LoadAssetBundleScene(const std::string& bundleName, const std::string& assetName);
    // With all assets, what was loaded from it is gone too.
    void UnloadAssetBundle(const std::string& name, bool unloadAllAssets);
    void UnloadAssetBundle(const AssetBundleAssetReference& reference, bool unloadAllAssets);
    bool IsAssetBundleLoaded(const std::string& name) const { return loadedBundles.contains(name); }

    void OnDisable() override;

private:
    void ChooseDatabase();
    void PrepareCache();
    void LinkShippedBundles();
    std::vector<std::string> ShippedBundlesToCopy() const;
    bool IsShippedVersion(const std::string& name) const;
    void AddTexts(const AssetBundleData& bundle);
    std::unique_ptr<Engine::Bundle> Open(const AssetBundleData& bundle);
    std::unique_ptr<Engine::Bundle> OpenCached(const AssetBundleData& bundle);
    void RefreshDatabase(Engine::Callback<bool> onCompleted);
    void DownloadDatabase(const std::string& uri, Engine::Action onCompleted, Engine::Action onError);
    Engine::Object* LoadAsset(const std::string& bundleName, const std::string& assetName,
                              const std::string& subAssetName, const Engine::ClassInfo& type);

    std::optional<Engine::BundleCache> cache;
    std::unique_ptr<Runtime::AssetBundlesDatabase> assetBundlesDatabase;
    InitStatus inititalizationStatus = InitStatus::NotInitialized;
    std::map<std::string, std::unique_ptr<Engine::Bundle>> loadedBundles;
    std::unique_ptr<BundleDownloadQueue> downloads;

    BOOST_DESCRIBE_CLASS(AssetBundleManager, (Engine::Component),
                         (freeSpaceMarginBytes, freeSpaceScaleFactor, updateDatabaseTimeout, maxConcurrentDownloads,
                          addNewConcurrentDownloadDelay, downloadStatusUpdateTime, connectionTimeoutMinKBPS,
                          allDownloadStalledTimeout, abortDownloadsAfterAllDownloadStalled, maxDownloadRetires,
                          cacheExpirationTimeInSeconds),
                         (), ())
};

}  // namespace AssetBundleManagerPackage::Runtime
