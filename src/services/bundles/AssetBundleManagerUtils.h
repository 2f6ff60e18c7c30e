#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Engine {
class Bundle;
class WebRequest;
}  // namespace Engine
namespace AssetBundleManagerPackage::Runtime {
class AssetBundlesDatabase;
}

// Requests to the content server and for the bundles that ship with the game. Each ends in exactly one call.
namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils {

constexpr const char* ManifestName = "AssetBundleManifest.json";

std::string GetBundleURI(const std::string& uri, const std::string& bundleName);

// Gives the file's content, or nothing. A time-out of 0 seconds is none.
std::shared_ptr<Engine::WebRequest> GetFromFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                int timeout, std::function<void(const std::string* content)> onAnswer);

// Puts the file in the place of a local one, and tells whether it could.
std::shared_ptr<Engine::WebRequest> DownloadFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                 const std::string& localPath, int timeout,
                                                 std::function<void(bool written)> onAnswer);

// Gives the file's size, or nothing.
std::shared_ptr<Engine::WebRequest> GetFileSize(const std::string& uri, const std::string& assetBundlesRemoteBaseUri,
                                                const std::string& httpsCertPublicKey, int timeout,
                                                std::function<void(std::optional<std::int64_t>)> onAnswer);

// The list of all bundles that were built together. Only the build's main bundle has one.
std::unique_ptr<AssetBundlesDatabase> GetAssetBundleManifest(const Engine::Bundle* bundle);
// By the bundles' names.
std::map<std::string, std::string> GetBundlesHashes(const AssetBundlesDatabase& manifest);
std::map<std::string, std::string> GetAllBundlesNamesAndHashes(const AssetBundlesDatabase& manifest);
bool BundleInManifest(const AssetBundlesDatabase& manifest, const std::string& name);

}  // namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils
