/*
 * Decides which list of bundles the game works with, brings their files into a cache and opens
 * them to hand out assets. Init runs in a fixed order: choose the list, tidy the cache, link or
 * copy what ships with the game, then ask the server for a newer list. Loading is refused until
 * that has ended. Two lists matter throughout: the shipped one, kept for comparison, and the one
 * in use. Cached files are found by name and hash, so a new list makes changed bundles count as
 * missing.
 */
#include "services/bundles/AssetBundleManager.h"

#include <algorithm>

#include "engine/content/Bundle.h"
#include "engine/content/MadeAssets.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "services/bundles/AssetBundleManagerUtils.h"
#include "services/bundles/BundleDownloadQueue.h"
#include "services/state/LocalizationManager.h"

namespace AssetBundleManagerPackage::Runtime {

REGISTER_CLASS(AssetBundleManager, .OlderName("freeSpaceMarginBytes", "cachePaddingBytes"))

namespace {

constexpr const char* ShippedDatabase = "AssetBundlesDatabase";
// This is 150 days of 86,400 seconds.
constexpr std::int64_t CacheExpirationDelay = 12'960'000;  // seconds
constexpr std::string_view SceneFolder = "Scenes/", TextsFolder = "Texts/";

const AssetBundlesDatabase* Shipped() {
    return Engine::Load<AssetBundlesDatabase>(ShippedDatabase);
}

// The version of a bundle that ships with the game, if one does.
const AssetBundleData* FindPacked(const std::string& name) {
    const AssetBundleData* bundle = Shipped()->FindBundle(name);
    // The shipped list may also name bundles whose files don't ship, so being listed is not
    // enough.
    return bundle && bundle->PackedInBuild() ? bundle : nullptr;
}

std::string ShippedFile(const std::string& name) {
    return AssetBundleManagerUtils::GetBundleURI(Shipped()->AssetBundlesInBuildURI(), name);
}

}  // namespace

// The queue gets a pointer back to its manager, which owns it.
AssetBundleManager::AssetBundleManager() : downloads(std::make_unique<BundleDownloadQueue>(this)) {}
// Stands here because the unique_ptr needs the complete type of the queue to delete it.
AssetBundleManager::~AssetBundleManager() = default;

void AssetBundleManager::OnDisable() {
    downloads->Silence();
}

std::string AssetBundleManager::CachePath() const {
    return Engine::Files::Join(Engine::Files::CacheFolder(), ASSET_BUNDLE_CACHE_FOLDER);
}

std::string AssetBundleManager::DatabaseLocalFolder() const {
    return Engine::Files::Join(Engine::Files::PersistentFolder(), DATABASE_PERSISTENT_FOLDER);
}

std::string AssetBundleManager::DatabaseLocalPath() const {
    return Engine::Files::Join(DatabaseLocalFolder(), ASSETBUNDLEDATABASE_JSON_FILENAME);
}

std::int64_t AssetBundleManager::FreeSpace() const {
    // Measures the disk of the cache, which need not be that of the persistent folder.
    return Engine::Files::FreeSpace(CachePath());
}

bool AssetBundleManager::IsPersistentDataInitialized() const {
    return Engine::Files::Exists(DatabaseLocalPath());
}

const AssetBundlesDatabase& AssetBundleManager::AssetBundlesDatabase() const {
    // Methods that may be called before a list is chosen, such as LoadAsset, test the pointer
    // themselves and don't run into this.
    if (!assetBundlesDatabase) throw std::logic_error("Asset bundle database not loaded.");
    return *assetBundlesDatabase;
}

Engine::BundleCache& AssetBundleManager::Cache() {
    // Made on first use. Const methods can't make it: IsBundleInCache takes a missing cache as a
    // miss, while ShippedBundlesToCopy relies on PrepareCache having run.
    if (!cache) {
        cache.emplace(CachePath());
        cache->SetExpiration(CacheExpirationDelay);
    }
    return *cache;
}

void AssetBundleManager::Init(Engine::Callback<bool> onCompleted, MissingBytesCallback noDiskSpaceAvailable,
                              DownloadProgressCallback percentageComplete) {
    if (inititalizationStatus != InitStatus::NotInitialized) {
        Engine::Log::Warning("Init already executed. Skipping.");
    }
    // From here until Completed, LoadAssetBundle returns null.
    inititalizationStatus = InitStatus::InProgress;
    ChooseDatabase();
    if (!assetBundlesDatabase) {
        Engine::Log::Error(std::string("The game has no \"") + ShippedDatabase + "\"");
        inititalizationStatus = InitStatus::Completed;
        onCompleted(false);
        return;
    }
    // Comes before the list of copies: it makes the cache, and what it can link needs no copy.
    PrepareCache();

    const std::vector<std::string> shipped = ShippedBundlesToCopy();
    // With nothing to copy, the server is asked straight away.
    if (shipped.empty()) return RefreshDatabase(std::move(onCompleted));
    const auto refresh = [this, onCompleted] { RefreshDatabase(onCompleted); };
    // Without room for copies they are read where they lie, unless the system keeps them where they can't be opened.
    const auto onNoDiskSpace = [=, this](std::int64_t missingBytes) {
        const auto canBeOpened = [](const std::string& name) { return Engine::Files::Exists(ShippedFile(name)); };
        // A single shipped file that can't be opened is enough to give up.
        if (std::ranges::all_of(shipped, canBeOpened)) return refresh();
        // On this path onCompleted isn't called; the caller hears of the end through the missing
        // bytes.
        inititalizationStatus = InitStatus::Completed;
        noDiskSpaceAvailable(missingBytes);
    };
    // A failed copy goes on to the refresh like a successful one, since Open can fall back on the
    // shipped file. The watchdog is off for this local copying.
    DownloadAssetBundlesToCache(Shipped()->AssetBundlesInBuildURI(), shipped, false, {this, refresh},
                                {this, [refresh](auto&&...) { refresh(); }}, {this, onNoDiskSpace},
                                std::move(percentageComplete));
}

// Only a server's list can be newer than the game. Without a server, what lies there is that of another build, whose
// content doesn't fit this one. An older list is passed over, but stays until the server gives a newer one.
void AssetBundleManager::ChooseDatabase() {
    // A copy is put to use, so the shipped list itself stays as the measure for later comparisons.
    assetBundlesDatabase = Engine::MadeAssets::TakeOver(Engine::Copy(Shipped()));
    if (!assetBundlesDatabase) return;
    if (IsPersistentDataInitialized()) {
        if (Shipped()->AssetBundlesRemoteBaseUri().empty()) return;
        const auto text = Engine::Files::ReadText(DatabaseLocalPath());
        auto working = text ? Runtime::AssetBundlesDatabase::FromJson(*text) : nullptr;
        // With version 12 shipped, a stored 11 or 12 leaves the shipped list in use, and a stored
        // 13 goes on to the next check.
        if (working && working->Version() <= Shipped()->Version()) return;
        if (working && working->CanReplace(*Shipped())) {
            assetBundlesDatabase = std::move(working);
            return;
        }
        // Reached when the stored list can't be read or can't stand in for the shipped one. It
        // makes room for the list written below.
        Engine::Files::SetAside(DatabaseLocalPath());
    }
    // Also the path of the first start, when no list is stored yet.
    Engine::Files::Write(DatabaseLocalPath(), assetBundlesDatabase->ToJson());
}

void AssetBundleManager::PrepareCache() {
    // Without a usable cache there is nothing to tidy or link, and shipped bundles are opened from
    // their own files.
    if (!Cache().IsValid()) return;
    Cache().DeleteUnpacked();
    for (const AssetBundleData* bundle : AssetBundlesDatabase().GetPersistentBundles()) {
        // Marking must come before DeleteUnused, or persistent bundles that weren't opened for
        // long would expire with the rest.
        Cache().MarkUsed(bundle->AssetBundleName(), bundle->Hash());
    }
    Cache().DeleteUnused(cacheExpirationTimeInSeconds);
    LinkShippedBundles();
}

// On the same disk they take no room a second time. Nobody writes into a bundle: a new one takes its place.
void AssetBundleManager::LinkShippedBundles() {
    for (const std::string& name : AssetBundlesDatabase().GetPackedOnBuildBundles()) {
        // A renewed bundle must not get the old file under its new hash, and one that is open
        // keeps its files as they are.
        if (!IsShippedVersion(name) || IsAssetBundleLoaded(name)) continue;
        const std::string& hash = AssetBundlesDatabase().FindBundle(name)->Hash();
        // Other versions go only after the link has worked. Where it fails, the bundle stays
        // missing and ShippedBundlesToCopy picks it up.
        if (Cache().StoreLink(name, hash, ShippedFile(name))) Cache().DeleteOtherVersions(name, hash);
    }
}

// Not only on the first start: the copying may have been cut short, and the device may clear its caches.
std::vector<std::string> AssetBundleManager::ShippedBundlesToCopy() const {
    std::vector<std::string> names;
    // An empty answer lets Init go on without copying into a cache that can't take anything.
    if (!cache->IsValid()) return names;
    names = CalculateBundlesToDownload(AssetBundlesDatabase().GetPackedOnBuildBundles());
    // The names include dependencies, and those needn't ship with the game or may have been
    // renewed.
    std::erase_if(names, [this](const std::string& name) { return !IsShippedVersion(name); });
    return names;
}

// What the server has renewed since can't be taken from the game's own files.
bool AssetBundleManager::IsShippedVersion(const std::string& name) const {
    const AssetBundleData* packed = FindPacked(name);
    // The hash decides, not the version of the list: a newer list may leave a bundle unchanged,
    // and then the shipped file still serves. A packed name must be in the list in use, too.
    return packed && packed->Hash() == AssetBundlesDatabase().FindBundle(name)->Hash();
}

void AssetBundleManager::RefreshDatabase(Engine::Callback<bool> onCompleted) {
    const auto end = [this, onCompleted](bool answered) {
        // Set before the callback, so that the callback can load bundles at once.
        inititalizationStatus = InitStatus::Completed;
        onCompleted(answered);
    };
    // Without a server nobody is asked.
    if (AssetBundlesDatabase().AssetBundlesRemoteBaseUri().empty()) return end(false);
    // The answer is true as well when the server has nothing newer.
    UpdateDatabase(AssetBundlesDatabase().AssetBundlesRemoteURI(), ASSETBUNDLEDATABASE_VERSION_JSON_FILENAME,
                   ASSETBUNDLEDATABASE_JSON_FILENAME, {this, [end] { end(true); }}, {this, [end] { end(false); }});
}

void AssetBundleManager::UpdateDatabase(const std::string& uri, const std::string& versionFileName,
                                        const std::string& databaseFileName, Engine::Action onCompleted,
                                        Engine::Action onError) {
    const std::string databaseUri = AssetBundleManagerUtils::GetBundleURI(uri, databaseFileName);
    // The reply may come after the manager is gone. The bare this can't tell, so the reference is
    // tested before anything else is touched.
    const auto onVersion = [this, databaseUri, onCompleted, onError,
                            alive = Engine::Ref<AssetBundleManager>(this)](const std::string* text) {
        if (!alive) return;
        // A failed request and a text that is no number both end as an error. Trimming allows for
        // a line break at the end of the file.
        const auto version = text ? Engine::ParseInt64(Engine::Trim(*text)) : std::nullopt;
        if (!version) return onError();
        // With 12 in use, a server's 12 or 11 ends well without fetching the whole list; 13
        // fetches it.
        if (*version <= AssetBundlesDatabase().Version()) return onCompleted();
        DownloadDatabase(databaseUri, onCompleted, onError);
    };
    AssetBundleManagerUtils::GetFromFile(AssetBundleManagerUtils::GetBundleURI(uri, versionFileName),
                                         AssetBundlesDatabase().HTTPSCertPublicKey(), updateDatabaseTimeout, onVersion);
}

// The good list is replaced only by another good one.
void AssetBundleManager::DownloadDatabase(const std::string& uri, Engine::Action onCompleted, Engine::Action onError) {
    const auto onDatabase = [this, onCompleted, onError,
                             alive = Engine::Ref<AssetBundleManager>(this)](const std::string* text) {
        if (!alive) return;
        auto database = text ? Runtime::AssetBundlesDatabase::FromJson(*text) : nullptr;
        // The version is read again from the list itself, which may disagree with the small
        // version file. Not being newer is an error here, not a success as above.
        if (!database || database->Version() <= AssetBundlesDatabase().Version()) return onError();
        if (!database->CanReplace(*Shipped())) {
            Engine::Log::Error("The server's list of bundles is refused: it lacks what ships with the game");
            return onError();
        }
        // Written before it is put to use: if writing fails, memory and disk both keep the old
        // list.
        if (!Engine::Files::Write(DatabaseLocalPath(), *text)) return onError();
        // From now on, bundles with a changed hash count as missing from the cache.
        assetBundlesDatabase = std::move(database);
        onCompleted();
    };
    AssetBundleManagerUtils::GetFromFile(uri, AssetBundlesDatabase().HTTPSCertPublicKey(), updateDatabaseTimeout,
                                         onDatabase);
}

bool AssetBundleManager::IsBundleInCache(const std::string& name) const {
    const AssetBundleData* bundle = AssetBundlesDatabase().FindBundle(name);
    // A cached file of another version doesn't count, because the hash must match too.
    return bundle && cache && cache->Contains(name, bundle->Hash());
}

std::vector<std::string> AssetBundleManager::CalculateBundlesToDownload(const std::vector<std::string>& names) const {
    std::vector<std::string> missing = AssetBundlesDatabase().GetAllDependencies(names, true);
    std::erase_if(missing, [&](const std::string& name) {
        // Names that the list doesn't know can't be fetched and are dropped, so an unknown name
        // alone counts as downloaded.
        return !AssetBundlesDatabase().FindBundle(name) || IsBundleInCache(name);
    });
    return missing;
}

bool AssetBundleManager::AreBundlesDonwloaded(const std::vector<std::string>& names) const {
    return CalculateBundlesToDownload(names).empty();
}
bool AssetBundleManager::AreBundlesDonwloaded(const std::vector<AssetBundleAssetReference>& references) const {
    return AreBundlesDonwloaded(AssetBundlesDatabase().GetBundleNames(references));
}
bool AssetBundleManager::AreBundlesAtHand(const std::vector<std::string>& names) const {
    // Looser than AreBundlesDonwloaded: a missing bundle is accepted if any version of it ships. A
    // renewed day that hasn't been fetched is therefore at hand, but not downloaded.
    return std::ranges::all_of(CalculateBundlesToDownload(names), FindPacked);
}
bool AssetBundleManager::PackedInBuildBundlesInitialized() const {
    // A shipped bundle that the server has renewed counts as missing here until its new version is
    // cached.
    return AreBundlesDonwloaded(AssetBundlesDatabase().GetPackedOnBuildBundles());
}
std::vector<std::string> AssetBundleManager::GetBundlesThatStartWith(const std::vector<std::string>& prefixes) const {
    return AssetBundlesDatabase().GetBundlesThatStartWith(prefixes);
}

void AssetBundleManager::DownloadAssetBundlesToCache(const std::vector<std::string>& names, Engine::Action onComplete,
                                                     DownloadErrorCallback onError,
                                                     MissingBytesCallback noDiskSpaceAvailable,
                                                     DownloadProgressCallback percentageComplete) {
    // Downloads from the server run with the watchdog, unlike the copying in Init.
    DownloadAssetBundlesToCache(AssetBundlesDatabase().AssetBundlesRemoteURI(), names, true, std::move(onComplete),
                                std::move(onError), std::move(noDiskSpaceAvailable), std::move(percentageComplete));
}

void AssetBundleManager::DownloadAssetBundlesToCache(const std::vector<AssetBundleAssetReference>& references,
                                                     Engine::Action onComplete, DownloadErrorCallback onError,
                                                     MissingBytesCallback noDiskSpaceAvailable,
                                                     DownloadProgressCallback percentageComplete) {
    // References are turned into the names of their bundles first, so several assets of one bundle
    // lead to the same download.
    DownloadAssetBundlesToCache(AssetBundlesDatabase().GetBundleNames(references), std::move(onComplete),
                                std::move(onError), std::move(noDiskSpaceAvailable), std::move(percentageComplete));
}

void AssetBundleManager::DownloadAssetBundlesToCache(const std::string& uri, const std::vector<std::string>& names,
                                                     bool lauchWatchdog, Engine::Action onComplete,
                                                     DownloadErrorCallback onError,
                                                     MissingBytesCallback noDiskSpaceAvailable,
                                                     DownloadProgressCallback percentageComplete) {
    downloads->Start(uri, names, lauchWatchdog, std::move(onComplete), std::move(onError),
                     std::move(noDiskSpaceAvailable), std::move(percentageComplete));
}

bool AssetBundleManager::DownloadingBundles() const {
    return downloads->IsRunning();
}
void AssetBundleManager::AbortAssetBundleDownload() {
    downloads->Abort();
}

Engine::Bundle* AssetBundleManager::LoadAssetBundle(const std::string& name) {
    // Opening earlier could take a version that the choice of list or the refresh is about to
    // replace.
    if (inititalizationStatus != InitStatus::Completed || !assetBundlesDatabase) return nullptr;
    const AssetBundleData* data = AssetBundlesDatabase().FindBundle(name);
    if (!data) return nullptr;
    // The map owns the bundle; the pointer handed out holds until UnloadAssetBundle removes it.
    if (const auto loaded = loadedBundles.find(name); loaded != loadedBundles.end()) return loaded->second.get();
    std::unique_ptr<Engine::Bundle> opened = Open(*data);
    // A failure isn't remembered, so the next call tries again, perhaps after a download.
    if (!opened) return nullptr;
    // Known before those that it needs are opened: bundles may need each other.
    Engine::Bundle* bundle = (loadedBundles[name] = std::move(opened)).get();
    // A shipped version has its lines in the game's own table already.
    if (!IsShippedVersion(name)) AddTexts(*data);
    // If A needs B and B needs A, the inner call finds A in the map and returns. A dependency that
    // can't be opened doesn't stop this bundle from being returned.
    for (const std::string& needed : data->DirectDependencies()) LoadAssetBundle(needed);
    return bundle;
}

// The game's own table has the lines of the days that ship with it. A renewed day brings its own.
void AssetBundleManager::AddTexts(const AssetBundleData& bundle) {
    for (const AssetBundleAssetData& asset : bundle.Assets()) {
        if (asset.AssetName().starts_with(TextsFolder)) LocalizationManager::Instance()->AddTable(asset.AssetName());
    }
}

std::unique_ptr<Engine::Bundle> AssetBundleManager::Open(const AssetBundleData& bundle) {
    // The cached file has the version of the list in use and goes first. The shipped one may be
    // older, but keeps a renewed bundle usable until it is fetched.
    if (auto cached = OpenCached(bundle)) return cached;
    const std::string& name = bundle.AssetBundleName();
    return FindPacked(name) ? Engine::Bundle::Open(ShippedFile(name), false) : nullptr;
}

// One that can't be opened is thrown away, so that it is copied or fetched again.
std::unique_ptr<Engine::Bundle> AssetBundleManager::OpenCached(const AssetBundleData& bundle) {
    const std::string& name = bundle.AssetBundleName();
    const auto file = Cache().Find(name, bundle.Hash());
    if (!file) return nullptr;
    // The flag is false when the cached file is the shipped one under another name, as
    // LinkShippedBundles makes it. Open passes the same for the shipped file itself.
    std::unique_ptr<Engine::Bundle> opened =
        Engine::Bundle::Open(*file, !Engine::Files::IsSame(*file, ShippedFile(name)));
    // A cache that isn't valid gets no bookkeeping, whether or not the file opened.
    if (!Cache().IsValid()) return opened;
    if (opened) {
        // Puts off its expiry, which PrepareCache acts on at the next start.
        Cache().MarkUsed(name, bundle.Hash());
    } else {
        Cache().Delete(name, bundle.Hash());
    }
    return opened;
}

Engine::Object* AssetBundleManager::LoadAsset(const AssetBundleAssetReference& reference,
                                              const Engine::ClassInfo& type) {
    // The accessor throws without a list, so the pointer is tested first and the asset is simply
    // not found.
    const AssetBundleAssetData* asset =
        assetBundlesDatabase ? AssetBundlesDatabase().FindAsset(reference.assetGUID) : nullptr;
    if (!asset) return nullptr;
    // The GUID leads to the bundle and the asset, the file id to the part within it.
    return LoadAsset(asset->AssetBundleName(), asset->AssetName(), asset->GetSubAssetName(reference.assetFileID), type);
}

Engine::Object* AssetBundleManager::LoadAsset(const std::string& bundleName, const std::string& assetName,
                                              const std::string& subAssetName, const Engine::ClassInfo& type) {
    // Called for its effect: the load below is given no bundle, just a name, so the bundle has to
    // be open by then.
    if (!LoadAssetBundle(bundleName)) return nullptr;
    return Engine::LoadObject(Engine::Files::Join(assetName, subAssetName), type);
}

std::string AssetBundleManager::LoadAssetBundleScene(const AssetBundleAssetReference& reference) {
    const AssetBundleAssetData* asset =
        assetBundlesDatabase ? AssetBundlesDatabase().FindAsset(reference.assetGUID) : nullptr;
    return asset ? LoadAssetBundleScene(asset->AssetBundleName(), asset->AssetName()) : std::string();
}

std::string AssetBundleManager::LoadAssetBundleScene(const std::string& bundleName, const std::string& assetName) {
    // The folder is tested first, so an asset that is no scene doesn't open its bundle.
    // "Scenes/Harbour" gives "Harbour".
    if (!assetName.starts_with(SceneFolder) || !LoadAssetBundle(bundleName)) return {};
    return assetName.substr(SceneFolder.size());
}

void AssetBundleManager::UnloadAssetBundle(const std::string& name, bool unloadAllAssets) {
    const auto loaded = loadedBundles.find(name);
    if (loaded == loadedBundles.end()) return;
    // Must come before the erase, which destroys the bundle.
    if (unloadAllAssets) loaded->second->FreeLoaded();
    // Pointers from LoadAssetBundle end here. Bundles opened as its dependencies stay loaded until
    // they are unloaded by name.
    loadedBundles.erase(loaded);
}

void AssetBundleManager::UnloadAssetBundle(const AssetBundleAssetReference& reference, bool unloadAllAssets) {
    const AssetBundleAssetData* asset =
        assetBundlesDatabase ? AssetBundlesDatabase().FindAsset(reference.assetGUID) : nullptr;
    // A reference that the list doesn't know is ignored, just like a bundle that isn't loaded.
    if (asset) UnloadAssetBundle(asset->AssetBundleName(), unloadAllAssets);
}

}  // namespace AssetBundleManagerPackage::Runtime
