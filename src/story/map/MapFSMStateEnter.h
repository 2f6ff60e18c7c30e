#pragma once

#include "flow/fsm/FSM.h"

// Finds the day that the save game stands in, or the next one, and takes it up where it was left.
class MapFSMStateEnter : public FSM::State {
public:
    void Enter() override;
};
