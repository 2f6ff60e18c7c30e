/*
 * Only registers the class; its behaviour is the base tile's.
 */
#include "elements/tiles/RescueTile.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(RescueTile)

}  // namespace Gemvale::Core::BoardElement
