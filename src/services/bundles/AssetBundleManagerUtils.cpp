#include "services/bundles/AssetBundleManagerUtils.h"

#include <algorithm>

#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"

namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils {

std::string GetBundleURI(const std::string& uri, const std::string& bundleName) {
    std::string address = Engine::Files::Join(uri, bundleName);
    std::ranges::replace(address, '\\', '/');
    return address;
}

std::shared_ptr<Engine::WebRequest> GetFromFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                int timeout, std::function<void(const std::string* content)> onAnswer) {
    Engine::Log::Info(fileUri);
    auto request = Engine::WebRequest::Get(fileUri);
    request->SetPinnedKey(httpsCertPublicKey);
    request->SetTimeout(timeout);
    request->Send([onAnswer = std::move(onAnswer)](Engine::WebRequest& answer) {
        onAnswer(answer.HasFailed() ? nullptr : &answer.Body());
    });
    return request;
}

std::shared_ptr<Engine::WebRequest> GetFileSize(const std::string& uri, const std::string& assetBundlesRemoteBaseUri,
                                                const std::string& httpsCertPublicKey, int timeout,
                                                std::function<void(std::optional<std::int64_t>)> onAnswer) {
    const bool isRemote = !assetBundlesRemoteBaseUri.empty() && uri.starts_with(assetBundlesRemoteBaseUri);
    auto request = isRemote ? Engine::WebRequest::Head(uri) : Engine::WebRequest::Get(uri);
    request->SetPinnedKey(httpsCertPublicKey);
    request->SetTimeout(timeout);
    request->Send([isRemote, onAnswer = std::move(onAnswer)](Engine::WebRequest& answer) {
        if (answer.HasFailed()) return onAnswer(std::nullopt);
        if (!isRemote) return onAnswer(answer.BytesReceived());
        onAnswer(Engine::ParseInt64(Engine::Trim(answer.Header("Content-Length").value_or(""))));
    });
    return request;
}

}  // namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils
