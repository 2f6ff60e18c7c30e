#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Controller {

// Looks after one concern of one board, such as its walls. Stands below the board, which hands it out by class.
class AbstractBoardController : public Engine::Component {
public:
    void OnCreate() override;
    void OnDestroy() override;

    // Once, unless forced.
    virtual void Initialize(bool forceInit);
    virtual void InitializeController() {}
    virtual void Clean() {}

    bool autoInit = false;  // nobody else initialises a board's controller

protected:
    bool initialized = false;

private:
    BOOST_DESCRIBE_CLASS(AbstractBoardController, (Engine::Component), (autoInit), (), ())
};

}  // namespace Gemvale::Core::Controller
