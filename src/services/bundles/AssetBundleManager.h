#pragma once

#include "engine/Component.h"

namespace AssetBundleManagerPackage::Runtime {

// Gives the story its characters, chapters and pictures out of content bundles.
class AssetBundleManager : public Engine::Component {
public:
    BOOST_DESCRIBE_CLASS(AssetBundleManager, (Engine::Component), (), (), ())
};

}  // namespace AssetBundleManagerPackage::Runtime
