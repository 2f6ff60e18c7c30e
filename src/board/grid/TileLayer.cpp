#include "board/grid/TileLayer.h"

#include "engine/Register.h"

REGISTER_CLASS(TileLayer)
