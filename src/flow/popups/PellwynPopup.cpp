#include "flow/popups/PellwynPopup.h"

#include "engine/Register.h"

REGISTER_CLASS(PellwynPopup)
REGISTER_ENUM(PellwynPopup::UITrigger, .As("PellwynPopup+UITrigger"))
