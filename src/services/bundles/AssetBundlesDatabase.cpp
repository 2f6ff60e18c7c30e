/*
 * Reads the list of content bundles from JSON and answers questions about it. The list itself is
 * the only stored data; the two maps by name and by asset are built from it on first use and point
 * into it, so its entries must not move or change once a map exists. FromJson runs Check, which
 * builds both maps, so a double entry is found on loading and not at some later lookup. CanReplace
 * then compares two such lists before one takes the other's place.
 */
#include "services/bundles/AssetBundlesDatabase.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/content/MadeAssets.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/BundleCache.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace AssetBundleManagerPackage::Runtime {

REGISTER_CLASS(AssetBundleAssetReference)
REGISTER_CLASS(AssetBundleSubAssetData)
REGISTER_CLASS(AssetBundleAssetData)
REGISTER_CLASS(AssetBundleData)
REGISTER_CLASS(AssetBundlesDatabase)

namespace {

// Keeps the order in which names first appear, which a set would lose.
void AddOnce(std::vector<std::string>& names, const std::string& name) {
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

template <class T>
void AddUnique(std::map<std::string, const T*>& map, const std::string& key, const T& value) {
    // emplace leaves an existing entry alone and reports false, so the second entry of a key
    // throws instead of hiding the first.
    if (!map.emplace(key, &value).second) throw std::invalid_argument("\"" + key + "\" is listed twice");
}

template <class T>
const T* Find(const std::map<std::string, const T*>& map, const std::string& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}

}  // namespace

std::map<std::int64_t, std::string> AssetBundleAssetData::FileIDSubAssetDataDictionary() const {
    std::map<std::int64_t, std::string> names;
    // Of two parts with the same number the first one stays, which is also the one that
    // GetSubAssetName finds.
    for (const AssetBundleSubAssetData& part : subAssetDatas) names.emplace(part.AssetFileId(), part.SubAssetName());
    return names;
}

std::string AssetBundleAssetData::GetSubAssetName(std::int64_t fileId) const {
    const auto found = std::ranges::find(subAssetDatas, fileId, &AssetBundleSubAssetData::AssetFileId);
    return found == subAssetDatas.end() ? std::string() : found->SubAssetName();
}

void AssetBundleData::AddAssetToBundle(AssetBundleAssetData asset) {
    // The asset takes this bundle's name whatever it held before. That name is the only way back
    // from an asset found by its GUID to its bundle.
    asset.LinkAssetBundle(assetBundleName);
    assets.push_back(std::move(asset));
}

std::unique_ptr<AssetBundlesDatabase> AssetBundlesDatabase::FromJson(std::string_view text) {
    auto database = Engine::MadeAssets::TakeOver(Engine::CreateAsset<AssetBundlesDatabase>());
    try {
        const Engine::Json json = Engine::ParseJson(text);
        // A bare number or an array is valid JSON too, so the parser alone would let it through.
        if (!json.is_object()) throw std::invalid_argument("an object was expected");
        Engine::Populate(*database, json);
        // Whatever throws in parsing, filling or checking ends in the catch below, so a
        // half-filled list never reaches the caller.
        database->Check();
        return database;
    } catch (const std::exception& error) {
        Engine::Log::Error(std::string("This is no list of content bundles: ") + error.what());
        return nullptr;
    }
}

std::string AssetBundlesDatabase::ToJson() const {
    return Engine::WriteJson(Engine::ToJson(*this), 4);
}

void AssetBundlesDatabase::Check() const {
    // Called only for its exception when an asset is listed twice, even if in two different
    // bundles.
    BundlesGuidAssetDataDictionary();
    for (const auto& [name, bundle] : BundlesNameDataDictionary()) {
        // Name and hash come from the text and together make a path in the cache, so both have to
        // be checked before anything is written there.
        if (!Engine::BundleCache::PathBelow(name, bundle->Hash())) {
            throw std::invalid_argument("\"" + name + "\" or its hash \"" + bundle->Hash() + "\" is unfit as a path");
        }
    }
}

bool AssetBundlesDatabase::CanReplace(const AssetBundlesDatabase& shipped) const {
    if (assetBundlesRemoteBaseURI.empty() && !shipped.assetBundlesRemoteBaseURI.empty()) return false;
    // An asset may have moved to another bundle, as long as its GUID and name are the same and
    // that other bundle is listed.
    const auto isKnown = [this](const AssetBundleAssetData& asset) {
        const AssetBundleAssetData* known = FindAsset(asset.AssetGuid());
        return known && known->AssetName() == asset.AssetName() && FindBundle(known->AssetBundleName());
    };
    return std::ranges::all_of(shipped.assetBundleDatas, [&](const AssetBundleData& packed) {
        // Bundles that don't ship with the game can't be lost, so they may be missing from the new
        // list.
        if (!packed.PackedInBuild()) return true;
        const AssetBundleData* own = FindBundle(packed.AssetBundleName());
        if (!own || !own->PackedInBuild()) return false;
        // The same version can't have grown: it would never be copied for want of room.
        if (own->Hash() == packed.Hash() && packed.Size() > 0 && own->Size() > packed.Size()) return false;
        return std::ranges::all_of(packed.Assets(), isKnown);
    });
}

std::string AssetBundlesDatabase::AssetBundlesRemoteURI() const {
    return Engine::Files::Join(assetBundlesRemoteBaseURI, assetBundlesRemoteURISuffix);
}

std::string AssetBundlesDatabase::AssetBundlesInBuildURI() const {
    return Engine::Files::Join(Engine::Files::ShippedFolder(), assetBundlesLocalURISuffix);
}

const std::map<std::string, const AssetBundleData*>& AssetBundlesDatabase::BundlesNameDataDictionary() const {
    // An empty map means that it isn't built yet. The new one is filled aside and moved in only
    // when complete, so after a double entry the next call throws again and never finds half a
    // map. As this const method writes on first use, that first call must not run on two threads
    // at once.
    if (bundlesNameDataDictionary.empty()) {
        std::map<std::string, const AssetBundleData*> map;
        for (const AssetBundleData& bundle : assetBundleDatas) AddUnique(map, bundle.AssetBundleName(), bundle);
        bundlesNameDataDictionary = std::move(map);
    }
    return bundlesNameDataDictionary;
}

const std::map<std::string, const AssetBundleAssetData*>& AssetBundlesDatabase::BundlesGuidAssetDataDictionary() const {
    if (bundlesGUIDAssetDataDictionary.empty()) {
        std::map<std::string, const AssetBundleAssetData*> map;
        for (const AssetBundleData& bundle : assetBundleDatas) {
            // One map spans all bundles, so a GUID must be unique in the whole list and not just
            // within its bundle.
            for (const AssetBundleAssetData& asset : bundle.Assets()) AddUnique(map, asset.AssetGuid(), asset);
        }
        bundlesGUIDAssetDataDictionary = std::move(map);
    }
    return bundlesGUIDAssetDataDictionary;
}

const AssetBundleData* AssetBundlesDatabase::FindBundle(const std::string& name) const {
    return Find(BundlesNameDataDictionary(), name);
}
const AssetBundleAssetData* AssetBundlesDatabase::FindAsset(const std::string& guid) const {
    return Find(BundlesGuidAssetDataDictionary(), guid);
}

std::vector<std::string> AssetBundlesDatabase::GetBundleNames(
    const std::vector<AssetBundleAssetReference>& references) const {
    std::vector<std::string> names;
    for (const AssetBundleAssetReference& reference : references) {
        // A reference to an unlisted asset is skipped silently, unlike an unlisted name in
        // GetAllDependencies. Two assets of one bundle give its name once.
        if (const auto* asset = FindAsset(reference.assetGUID)) AddOnce(names, asset->AssetBundleName());
    }
    return names;
}

// Goes one level deep and relies on each bundle's stored list to be complete. If a needs c, and b
// needs a and c, then asking for a and b gives a, b, c with the names added and c, a without them:
// a named bundle still appears when another one needs it.
std::vector<std::string> AssetBundlesDatabase::GetAllDependencies(const std::vector<std::string>& names,
                                                                  bool addBundleNames) const {
    std::vector<std::string> all;
    if (addBundleNames) {
        for (const std::string& name : names) AddOnce(all, name);
    }
    for (const std::string& name : names) {
        const AssetBundleData* bundle = FindBundle(name);
        // Only the names asked for are looked up here; a needed bundle is passed on even if it
        // isn't listed.
        if (!bundle) throw std::out_of_range("there is no content bundle \"" + name + "\"");
        for (const std::string& needed : bundle->AllDependencies()) AddOnce(all, needed);
    }
    return all;
}

std::vector<std::string> AssetBundlesDatabase::GetPackedOnBuildBundles() const {
    std::vector<std::string> names;
    for (const AssetBundleData& bundle : assetBundleDatas) {
        if (bundle.PackedInBuild()) names.push_back(bundle.AssetBundleName());
    }
    return names;
}

std::vector<const AssetBundleData*> AssetBundlesDatabase::GetPersistentBundles() const {
    std::vector<const AssetBundleData*> bundles;
    for (const AssetBundleData& bundle : assetBundleDatas) {
        // The pointers lead into this list, so they are good only as long as it lives.
        if (bundle.Persistent()) bundles.push_back(&bundle);
    }
    return bundles;
}

std::vector<std::string> AssetBundlesDatabase::GetBundlesThatStartWith(const std::vector<std::string>& prefixes) const {
    std::vector<std::string> names;
    for (const AssetBundleData& bundle : assetBundleDatas) {
        for (const std::string& prefix : prefixes) {
            // The names come in the order of the list, not of the prefixes. An empty prefix
            // matches every bundle, and no prefixes match none.
            if (bundle.AssetBundleName().starts_with(prefix)) names.push_back(bundle.AssetBundleName());
        }
    }
    return names;
}

}  // namespace AssetBundleManagerPackage::Runtime
