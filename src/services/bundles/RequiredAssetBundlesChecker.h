#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// Stands on a loading screen and sees to it that the content that comes next is there.
class RequiredAssetBundlesChecker : public Engine::Component {
public:
    // Calls back when the player may go on.
    void Check(Engine::Action onFinish);
    // Calls back when nothing is being fetched any more.
    void Cancel(Engine::Action onCancel);

    BOOST_DESCRIBE_CLASS(RequiredAssetBundlesChecker, (Engine::Component), (), (), ())
};
