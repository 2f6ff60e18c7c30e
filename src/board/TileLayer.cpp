/*
 * Registers TileLayer with the engine's class register, and nothing else.
 */
#include "board/TileLayer.h"

#include "engine/Register.h"

REGISTER_CLASS(TileLayer)
