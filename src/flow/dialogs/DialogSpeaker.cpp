#include "flow/dialogs/DialogSpeaker.h"

REGISTER_CLASS(ExpressionIdentifier)
