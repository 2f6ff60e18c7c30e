#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/system/Web.h"

namespace AssetBundleManagerPackage::Runtime {

// Knows the content server by its public key alone.
class AssetBundleManagerCertificateHandler : public Engine::CertificateHandler {
public:
    // None for an empty key: then the server is judged like any other.
    static std::unique_ptr<Engine::CertificateHandler> For(std::string_view httpsCertPublicKey);

    explicit AssetBundleManagerCertificateHandler(std::string_view httpsCertPublicKey);
    bool ValidateCertificate(std::string_view certificateData) const override;

private:
    std::string httpsCertPublicKey;  // hexadecimal, in lower case
};

}  // namespace AssetBundleManagerPackage::Runtime
