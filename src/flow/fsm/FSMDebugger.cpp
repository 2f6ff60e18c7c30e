/*
 * Only registers the debugger's component; its countdown is set up in the header.
 */
#include "flow/fsm/FSMDebugger.h"

#include "engine/register/Register.h"

REGISTER_CLASS(FSMDebugger)
