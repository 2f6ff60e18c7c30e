/*
 * Registers ConfigLevel, whose switches and starting values stand in the header.
 */
#include "board/grid/ConfigLevel.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(ConfigLevel)

}  // namespace Gemvale::Core::Data
