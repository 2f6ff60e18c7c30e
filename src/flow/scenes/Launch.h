#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

class RequiredAssetBundlesChecker;

// The first scene: sees to it that the content is there, then opens the title screen.
class Launch : public Engine::Component {
public:
    // What follows, once: the title, unless a developer has asked for another scene.
    static inline std::string nextScene = "Home";

    void OnStart() override;

private:
    Engine::Routine Begin();

    Engine::Ref<RequiredAssetBundlesChecker> RequiredAssetBundleChecker;

    BOOST_DESCRIBE_CLASS(Launch, (Engine::Component), (), (), (RequiredAssetBundleChecker))
};
