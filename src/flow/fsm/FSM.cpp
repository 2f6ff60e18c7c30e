#include "flow/fsm/FSM.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

// Before the popups: else one press of the back key closes a popup and is then taken by the state behind it.
REGISTER_CLASS(FSM, .Order(-10))

bool FSM::ChangeStateBase(StateI* newState) {
    StateI* previous = currentState;
    const int ticket = ++stateChange;
    if (previous) {
        previous->Exit();
        if (stateChange != ticket) return false;
    }
    currentState = newState;
    if (!newState) return false;
    newState->fsm = this;
    OnStateChanged(this, previous, newState);
    return stateChange == ticket;
}

void FSM::OnUpdate() {
    if (currentState) currentState->Execute();
}

void FSM::OnFixedUpdate() {
    if (currentState) currentState->FixedExecute();
}

void FSM::OnDestroy() {
    // While the next scene is on its way, or the program ends, there is nothing left that an exit could tidy up.
    const auto& scenes = Engine::Scenes();
    const bool inPlay = scenes.empty() || scenes.back()->IsLoaded();
    if (!quitting && inPlay && currentState) currentState->Exit();
    quitting = true;
}
