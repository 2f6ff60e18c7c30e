#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Resources.h"

namespace AssetBundleManagerPackage::Runtime {

// How authored content names something that comes in a content bundle. It never names the bundle.
struct AssetBundleAssetReference {
    std::string assetGUID;
    std::int64_t assetFileID = 0;  // one of the asset's named parts, or any other number for the asset itself

    BOOST_DESCRIBE_CLASS(AssetBundleAssetReference, (), (assetGUID, assetFileID), (), ())
};

// A named part of an asset, such as one picture of several in a file.
class AssetBundleSubAssetData {
public:
    AssetBundleSubAssetData() = default;
    AssetBundleSubAssetData(std::int64_t fileId, std::string name)
        : assetFileId(fileId), subAssetName(std::move(name)) {}

    std::int64_t AssetFileId() const { return assetFileId; }
    const std::string& SubAssetName() const { return subAssetName; }

private:
    std::int64_t assetFileId = 0;
    std::string subAssetName;

    BOOST_DESCRIBE_CLASS(AssetBundleSubAssetData, (), (), (), (assetFileId, subAssetName))
};

// An asset and the bundle in which it comes.
class AssetBundleAssetData {
public:
    AssetBundleAssetData() = default;
    AssetBundleAssetData(std::string guid, std::string name, std::vector<AssetBundleSubAssetData> parts = {})
        : assetGUID(std::move(guid)), assetName(std::move(name)), subAssetDatas(std::move(parts)) {}

    const std::string& AssetBundleName() const { return assetBundleName; }
    const std::string& AssetGuid() const { return assetGUID; }
    const std::string& AssetName() const { return assetName; }
    const std::vector<AssetBundleSubAssetData>& SubAssetDatas() const { return subAssetDatas; }
    std::map<std::int64_t, std::string> FileIDSubAssetDataDictionary() const;  // the parts' names by their numbers
    std::string GetSubAssetName(std::int64_t fileId) const;                    // empty when there is no such part

    void LinkAssetBundle(std::string bundleName) { assetBundleName = std::move(bundleName); }

private:
    std::string assetBundleName;
    std::string assetGUID;
    std::string assetName;
    std::vector<AssetBundleSubAssetData> subAssetDatas;

    BOOST_DESCRIBE_CLASS(AssetBundleAssetData, (), (), (), (assetBundleName, assetGUID, assetName, subAssetDatas))
};

// A bundle: what is in it, what it needs, and which version of it is the current one.
class AssetBundleData {
public:
    AssetBundleData() = default;
    AssetBundleData(std::string name, bool packedInBuild, bool persistent)
        : assetBundleName(std::move(name)), packedInBuild(packedInBuild), persistent(persistent) {}

    const std::string& AssetBundleName() const { return assetBundleName; }
    bool PackedInBuild() const { return packedInBuild; }  // it ships with the game
    bool Persistent() const { return persistent; }        // stays in the cache even when nobody needs it for long
    const std::vector<AssetBundleAssetData>& Assets() const { return assets; }
    const std::vector<std::string>& AllDependencies() const { return allDependencies; }
    const std::vector<std::string>& DirectDependencies() const { return directDependencies; }
    const std::string& Hash() const { return hash; }  // 32 hexadecimal digits
    std::uint32_t CRC() const { return std::uint32_t(crc); }
    std::int64_t Size() const { return size; }  // in bytes; 0 when it isn't known

    // For the build of the content.
    void AddAssetToBundle(AssetBundleAssetData asset);
    void ForcePackedInBuild(bool value) { packedInBuild = value; }
    void SetSize(std::int64_t bytes) { size = bytes; }
    void SetHash(std::string value) { hash = std::move(value); }
    void SetCRC(std::uint32_t value) { crc = value; }
    void SetAllDependencies(std::vector<std::string> names) { allDependencies = std::move(names); }
    void SetDirectDependencies(std::vector<std::string> names) { directDependencies = std::move(names); }

private:
    std::string assetBundleName;
    bool packedInBuild = false;
    bool persistent = false;
    std::vector<AssetBundleAssetData> assets;
    std::vector<std::string> allDependencies;
    std::vector<std::string> directDependencies;
    std::string hash;
    std::int64_t crc = 0;
    std::int64_t size = 0;

    BOOST_DESCRIBE_CLASS(AssetBundleData, (), (), (),
                         (assetBundleName, packedInBuild, persistent, assets, allDependencies, directDependencies, hash,
                          crc, size))
};

// Which bundle holds which asset, and where the bundles come from. One comes with the game; a newer one may come from
// the content server.
class AssetBundlesDatabase : public Engine::Asset {
public:
    // None, and a logged error, for a text that is no sound list of bundles: two of one name, or one that would be
    // written outside the cache.
    static std::unique_ptr<AssetBundlesDatabase> FromJson(std::string_view text);
    std::string ToJson() const;

    std::int64_t Version() const { return version; }
    const std::string& MainBundleName() const { return mainBundleName; }
    bool DeviceReady() const { return deviceReady; }
    const std::string& AssetBundlesRemoteBaseUri() const { return assetBundlesRemoteBaseURI; }
    const std::string& HTTPSCertPublicKey() const { return httpsCertPublicKey; }
    std::string AssetBundlesRemoteURI() const;   // the folder of the content server
    std::string AssetBundlesInBuildURI() const;  // that of the bundles that ship with the game

    // The maps throw when a name or an asset is listed twice.
    const std::map<std::string, const AssetBundleData*>& BundlesNameDataDictionary() const;
    const std::map<std::string, const AssetBundleAssetData*>& BundlesGuidAssetDataDictionary() const;
    const AssetBundleData* FindBundle(const std::string& name) const;
    const AssetBundleAssetData* FindAsset(const std::string& guid) const;

    std::vector<std::string> GetBundleNames(const std::vector<AssetBundleAssetReference>& references) const;
    // With all that these bundles need, each once. Throws when one of them isn't listed.
    std::vector<std::string> GetAllDependencies(const std::vector<std::string>& names, bool addBundleNames) const;
    std::vector<std::string> GetPackedOnBuildBundles() const;
    std::vector<const AssetBundleData*> GetPersistentBundles() const;
    std::vector<std::string> GetBundlesThatStartWith(const std::vector<std::string>& prefixes) const;

    // Whether nothing would be lost with this list in the place of the one that ships with the game: it names a server
    // if that one does, and knows the packed bundles and all that is in them.
    bool CanReplace(const AssetBundlesDatabase& shipped) const;

private:
    void Check() const;

    std::int64_t version = 0;
    std::string mainBundleName;
    std::string assetBundlesRemoteBaseURI;
    std::string assetBundlesRemoteURISuffix;
    std::string assetBundlesLocalURISuffix;
    std::string httpsCertPublicKey;
    bool deviceReady = false;
    std::vector<AssetBundleData> assetBundleDatas;

    mutable std::map<std::string, const AssetBundleData*> bundlesNameDataDictionary;
    mutable std::map<std::string, const AssetBundleAssetData*> bundlesGUIDAssetDataDictionary;

    BOOST_DESCRIBE_CLASS(AssetBundlesDatabase, (Engine::Asset), (), (),
                         (version, mainBundleName, assetBundlesRemoteBaseURI, assetBundlesRemoteURISuffix,
                          assetBundlesLocalURISuffix, httpsCertPublicKey, deviceReady, assetBundleDatas))
};

}  // namespace AssetBundleManagerPackage::Runtime
