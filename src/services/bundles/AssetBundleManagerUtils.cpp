/*
 * Turns bundle names into addresses and wraps web requests so that the caller receives one simple
 * answer: a text, a success flag or a size. DownloadFile is built on GetFromFile, and GetFileSize
 * sets up its own request in the same way, with the key check and the time-out in place before
 * sending. The remaining functions read the list of bundles out of an opened bundle and answer
 * questions from it.
 */
#include "services/bundles/AssetBundleManagerUtils.h"

#include <algorithm>
#include <cctype>

#include "engine/content/Bundle.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"
#include "services/bundles/AssetBundleManagerCertificateHandler.h"
#include "services/bundles/AssetBundlesDatabase.h"

namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils {

namespace {

// Works byte by byte, so a letter of several bytes becomes several escapes; "a b/c" becomes
// "a%20b/c". Both kinds of slash stay, because they separate folders.
std::string Escaped(const std::string& name) {
    std::string escaped;
    for (const char letter : name) {
        // The cast is needed because isalnum is undefined for negative values, which a plain char
        // can have outside ASCII.
        const bool isPlain = std::isalnum(static_cast<unsigned char>(letter)) ||
                             std::string_view("-._~/\\").find(letter) != std::string_view::npos;
        escaped += isPlain ? std::string(1, letter) : "%" + Engine::Crypto::ToHex({&letter, 1});
    }
    return escaped;
}

}  // namespace

std::string GetBundleURI(const std::string& uri, const std::string& bundleName) {
    // The test covers http and https in any case. Only the bundle's name is escaped, never the
    // base, and a local path keeps its name as it is, since a file would not be found under an
    // escaped one.
    const bool isOnTheWeb = Engine::ToLower(uri).starts_with("http");
    std::string address = Engine::Files::Join(uri, isOnTheWeb ? Escaped(bundleName) : bundleName);
    std::ranges::replace(address, '\\', '/');
    return address;
}

std::shared_ptr<Engine::WebRequest> GetFromFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                int timeout, std::function<void(const std::string* content)> onAnswer) {
    Engine::Log::Info(fileUri);
    auto request = Engine::WebRequest::Get(fileUri);
    request->SetCertificateHandler(AssetBundleManagerCertificateHandler::For(httpsCertPublicKey));
    request->SetTimeout(timeout);
    request->Send([onAnswer = std::move(onAnswer)](Engine::WebRequest& answer) {
        // A failed request gives null, while an empty file gives a pointer to an empty text. The
        // pointer leads into the answer itself, so whoever needs the text later must copy it.
        onAnswer(answer.HasFailed() ? nullptr : &answer.Body());
    });
    return request;
}

std::shared_ptr<Engine::WebRequest> DownloadFile(const std::string& fileUri, const std::string& httpsCertPublicKey,
                                                 const std::string& localPath, int timeout,
                                                 std::function<void(bool written)> onAnswer) {
    return GetFromFile(fileUri, httpsCertPublicKey, timeout,
                       [localPath, onAnswer = std::move(onAnswer)](const std::string* content) {
                           // The content is tested first, so a failed request leaves the local
                           // file untouched.
                           onAnswer(content && Engine::Files::Write(localPath, *content));
                       });
}

std::shared_ptr<Engine::WebRequest> GetFileSize(const std::string& uri, const std::string& assetBundlesRemoteBaseUri,
                                                const std::string& httpsCertPublicKey, int timeout,
                                                std::function<void(std::optional<std::int64_t>)> onAnswer) {
    // Every address starts with an empty text, so without the first test a list that names no
    // server would make all files count as remote.
    const bool isRemote = !assetBundlesRemoteBaseUri.empty() && uri.starts_with(assetBundlesRemoteBaseUri);
    auto request = isRemote ? Engine::WebRequest::Head(uri) : Engine::WebRequest::Get(uri);
    request->SetCertificateHandler(AssetBundleManagerCertificateHandler::For(httpsCertPublicKey));
    request->SetTimeout(timeout);
    request->Send([isRemote, onAnswer = std::move(onAnswer)](Engine::WebRequest& answer) {
        if (answer.HasFailed()) return onAnswer(std::nullopt);
        // A file that isn't remote was fetched whole, so its size is the number of bytes received.
        // A HEAD answer carries no body, and its size has to come from the header.
        if (!isRemote) return onAnswer(answer.BytesReceived());
        onAnswer(Engine::ParseInt64(Engine::Trim(answer.Header("Content-Length").value_or(""))));
    });
    return request;
}

std::unique_ptr<AssetBundlesDatabase> GetAssetBundleManifest(const Engine::Bundle* bundle) {
    // No bundle, no such text in it and an unsound text all end in null.
    const auto text = bundle ? bundle->Read(ManifestName) : std::nullopt;
    return text ? AssetBundlesDatabase::FromJson(*text) : nullptr;
}

std::map<std::string, std::string> GetBundlesHashes(const AssetBundlesDatabase& manifest) {
    std::map<std::string, std::string> hashes;
    for (const auto& [name, bundle] : manifest.BundlesNameDataDictionary()) hashes[name] = bundle->Hash();
    return hashes;
}

std::map<std::string, std::string> GetAllBundlesNamesAndHashes(const AssetBundlesDatabase& manifest) {
    return GetBundlesHashes(manifest);
}

bool BundleInManifest(const AssetBundlesDatabase& manifest, const std::string& name) {
    return manifest.FindBundle(name);
}

}  // namespace AssetBundleManagerPackage::Runtime::AssetBundleManagerUtils
