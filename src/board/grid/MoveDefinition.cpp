/*
 * Registers the two movement assets with the engine's class register.
 */
#include "board/grid/MoveDefinition.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(MoveDefinition)
REGISTER_CLASS(RendererMoveDefinition)

}  // namespace Gemvale::Core::Data
