#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Engine {
class WebRequest;
}

// Requests to the content server and for the bundles that ship with the game. Each ends in exactly one call.
namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils {

std::string GetBundleURI(const std::string& uri, const std::string& bundleName);

// Gives the file's content, or nothing. A time-out of 0 seconds is none.
std::shared_ptr<Engine::WebRequest> GetFromFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                int timeout, std::function<void(const std::string* content)> onAnswer);

// Gives the file's size, or nothing.
std::shared_ptr<Engine::WebRequest> GetFileSize(const std::string& uri, const std::string& assetBundlesRemoteBaseUri,
                                                const std::string& httpsCertPublicKey, int timeout,
                                                std::function<void(std::optional<std::int64_t>)> onAnswer);

}  // namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils
