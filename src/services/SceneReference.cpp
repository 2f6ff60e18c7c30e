/*
 * Registers SceneReference with the engine's class register.
 */
#include "services/SceneReference.h"

REGISTER_CLASS(SceneReference)
