/*
 * Registers ButtonSkin, which only holds references and has no behaviour of its own.
 */
#include "services/ButtonSkin.h"

#include "engine/register/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(ButtonSkin)
