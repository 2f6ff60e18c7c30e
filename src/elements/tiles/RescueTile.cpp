#include "elements/tiles/RescueTile.h"

#include "engine/Register.h"

namespace Gemvale::Core::BoardElement {

REGISTER_CLASS(RescueTile)

}  // namespace Gemvale::Core::BoardElement
