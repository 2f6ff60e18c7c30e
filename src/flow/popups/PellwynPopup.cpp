/*
 * Registers PellwynPopup, and its nested enum under the name "PellwynPopup+UITrigger".
 */
#include "flow/popups/PellwynPopup.h"

#include "engine/register/Register.h"

REGISTER_CLASS(PellwynPopup)
REGISTER_ENUM(PellwynPopup::UITrigger, .As("PellwynPopup+UITrigger"))
