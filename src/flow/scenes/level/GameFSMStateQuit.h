#pragma once

#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

BOOST_DEFINE_ENUM_CLASS(GameFSMStateQuitExitType, Map, Retry)

// The level is left, and costs its life if it was neither won nor left in time.
class GameFSMStateQuit : public FSM::State1Param<GameFSMStateQuitExitType> {
public:
    void Enter(GameFSMStateQuitExitType exitType) override;
    void GoToScene(GameFSMStateQuitExitType exitType);
};
