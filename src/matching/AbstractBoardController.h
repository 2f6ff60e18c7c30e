#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Looks after one concern of one board, such as its walls. Stands below the board, which hands it out by class. It
// needs autoInit where there is something to set up: nobody else initialises it.
class AbstractBoardController : public ControllerBase {
    BOOST_DESCRIBE_CLASS(AbstractBoardController, (ControllerBase), (), (), ())
};

}  // namespace Gemvale::Core::Controller
