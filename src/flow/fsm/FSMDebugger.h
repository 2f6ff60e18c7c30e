#pragma once

#include "flow/fsm/FSM.h"

// What a debug display needs to keep of a state machine.
class FSMDebugger : public Engine::Component {
public:
    Engine::Ref<FSM> myFSM;
    FSM::StateI* previousState = nullptr;
    float showTime = 5;  // seconds
    float remainingShowTime = 0;

    void OnCreate() override { remainingShowTime = showTime; }

    BOOST_DESCRIBE_CLASS(FSMDebugger, (Engine::Component), (myFSM, showTime), (), ())
};
