#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Controller {

// Looks after one concern of the whole level, such as hints. The scene's ControllerManager lists and hands it out.
class AbstractController : public Engine::Component {
public:
    Engine::Action OnInitialized;

    void OnCreate() override;
    void OnDestroy() override;

    // Once, unless forced: then InitializeController runs again on what is already set up.
    virtual void Initialize(bool forceInit);
    virtual void InitializeController() {}
    virtual void Clean() {}

    bool autoInit = false;

protected:
    bool initialized = false;

private:
    BOOST_DESCRIBE_CLASS(AbstractController, (Engine::Component), (autoInit), (), ())
};

}  // namespace Gemvale::Core::Controller
