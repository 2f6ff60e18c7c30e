#pragma once

#include <string>

#include "characters/animation/AnimateNodeBase.h"
#include "services/bundles/BundleAssets.h"

// Plays a clip on an object of the map that has an AnimationPlayer: the sign falls, a door swings.
class ObjectAnimateNode : public AnimateNodeBase {
public:
    std::string componentRef;  // the object's unique id
    AssetBundleAssetReference clipRef;

    float ImmediateDuration() override;

private:
    bool ShouldPlayInstanly() const override { return true; }
    void Play(bool imm, Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(ObjectAnimateNode, (AnimateNodeBase), (componentRef, clipRef), (), ())
};
