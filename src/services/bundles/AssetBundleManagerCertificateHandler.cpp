/*
 * Recognises a server by one known public key, trimmed and lowered once at construction so that
 * checking a certificate is a plain comparison of texts.
 */
#include "services/bundles/AssetBundleManagerCertificateHandler.h"

#include "engine/system/Format.h"

namespace AssetBundleManagerPackage::Runtime {

std::unique_ptr<Engine::CertificateHandler> AssetBundleManagerCertificateHandler::For(std::string_view key) {
    if (Engine::Trim(key).empty()) return nullptr;
    return std::make_unique<AssetBundleManagerCertificateHandler>(key);
}

AssetBundleManagerCertificateHandler::AssetBundleManagerCertificateHandler(std::string_view key)
    : httpsCertPublicKey(Engine::ToLower(Engine::Trim(key))) {}

bool AssetBundleManagerCertificateHandler::ValidateCertificate(std::string_view certificateData) const {
    // The empty key is ruled out first, so a handler made without For accepts no certificate.
    return !httpsCertPublicKey.empty() && PublicKeyOf(certificateData) == httpsCertPublicKey;
}

}  // namespace AssetBundleManagerPackage::Runtime
