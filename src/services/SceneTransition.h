#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

// What covers the screen while scenes change. Each step calls back when it is done.
class SceneTransition : public Engine::Component {
public:
    virtual void Enter(Engine::Action onDone) = 0;
    virtual void Exit(Engine::Action onDone) = 0;
    // Work that is done while the screen is covered.
    virtual void DoCustomActions(Engine::Action onDone) { onDone(); }

    BOOST_DESCRIBE_CLASS(SceneTransition, (Engine::Component), (), (), ())
};
