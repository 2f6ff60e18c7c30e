/*
 * Enters the base class of the board's controllers in the engine's register, together with three
 * further controller classes.
 */
#include "matching/AbstractBoardController.h"

#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/BoardPiecesBoardController.h"
#include "matching/TestBoardController.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(AbstractBoardController)
REGISTER_CLASS(BoardPiecesBoardController)
REGISTER_CLASS(TestBoardController)
REGISTER_CLASS(ComboTileSpawnTileByNum)

}  // namespace Gemvale::Core::Controller
