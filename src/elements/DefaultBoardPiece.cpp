/*
 * Registers three kinds of cell and, whenever an empty one is initialized, marks it as empty and
 * closed to falling tiles.
 */
#include "elements/DefaultBoardPiece.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(DefaultBoardPiece)
REGISTER_CLASS(BorderBoardPiece)
REGISTER_CLASS(EmptyBoardPiece)

void EmptyBoardPiece::InitComponent(bool forceInit) {
    Match3BoardPiece::InitComponent(forceInit);
    SetIsEmpty(true);
    allowTileFalling = false;
}

}  // namespace Gemvale::Core::BoardElement
