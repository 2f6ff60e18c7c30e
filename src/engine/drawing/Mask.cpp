/*
 * Registers the mask component; its methods are defined in its header.
 */
#include "engine/drawing/Mask.h"

REGISTER_CLASS(Engine::Mask)
