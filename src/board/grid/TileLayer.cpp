/*
 * Enters the marker component for tile layers in the class register.
 */
#include "board/grid/TileLayer.h"

#include "engine/register/Register.h"

REGISTER_CLASS(TileLayer)
