#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Controller {

// Looks after one concern, is set up once and tidies up when it goes.
class ControllerBase : public Engine::Component {
public:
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
    BOOST_DESCRIBE_CLASS(ControllerBase, (Engine::Component), (autoInit), (), ())
};

// Looks after one concern of the whole level, such as hints. The scene's ControllerManager lists and hands it out.
class AbstractController : public ControllerBase {
public:
    Engine::Action OnInitialized;

    void Initialize(bool forceInit) override;

private:
    BOOST_DESCRIBE_CLASS(AbstractController, (ControllerBase), (), (), ())
};

}  // namespace Gemvale::Core::Controller
