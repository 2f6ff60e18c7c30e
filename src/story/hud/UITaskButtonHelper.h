#pragma once

#include "engine/objects/Routine.h"
#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

// Points at the tasks button when a player of the first two chapters has done nothing for a while.
class UITaskButtonHelper : public Engine::Component {
public:
    static constexpr const char* NTaskButtonInteractionsKey = "NTaskButtonInteractions";

    void OnCreate() override { helperPivot->SetActive(false); }
    void OnStart() override;

private:
    void OnStateChanged(FSM* machine, FSM::StateI* previous, FSM::StateI* next);
    Engine::Routine WatchIdleTime();

    Engine::Ref<Engine::SceneObject> helperPivot;
    float firstWaitTimeSeconds = 30;
    float secondWaitTimeSeconds = 60;  // for who knows the button
    Engine::RoutineHandle waitCoroutine;

    BOOST_DESCRIBE_CLASS(UITaskButtonHelper, (Engine::Component), (), (),
                         (helperPivot, firstWaitTimeSeconds, secondWaitTimeSeconds))
};
