#pragma once

#include "engine/objects/Component.h"
#include "services/bundles/BundleAssets.h"

// Brings a template out of its bundle into the scene, below this object, before anybody looks for what is in it. So the
// map gets the hotel.
class BundleTemplate : public Engine::Component {
public:
    AssetBundleAssetReference source;

    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(BundleTemplate, (Engine::Component), (source), (), ())
};
