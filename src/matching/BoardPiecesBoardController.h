#pragma once

#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Controller {

// Base of controllers that act on chosen cells. Level files name the cells by their places.
class BoardPiecesBoardController : public AbstractBoardController {
public:
    BoardPieceList boardPieces;

    BOOST_DESCRIBE_CLASS(BoardPiecesBoardController, (AbstractBoardController), (boardPieces), (), ())
};

}  // namespace Gemvale::Core::Controller
