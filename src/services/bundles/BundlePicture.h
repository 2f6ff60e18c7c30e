#pragma once

#include "engine/objects/Component.h"
#include "services/bundles/AssetBundlesDatabase.h"

// Puts a picture out of a content bundle on the image beside it. While there is none, the object is switched off.
class BundlePicture : public Engine::Component {
public:
    void OnStart() override;

private:
    AssetBundleManagerPackage::Runtime::AssetBundleAssetReference picture;

    BOOST_DESCRIBE_CLASS(BundlePicture, (Engine::Component), (), (), (picture))
};
