#pragma once

#include "core/UseFramework.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

// The level is loaded and its goals are shown, until the board appears.
class GameFSMStateEnter : public FSM::State {
public:
    float showGameUIDelay = 0.5f;

    void Enter() override;
    void Exit() override;
    void HandleOnShowBoard(BoardData* board);

private:
    // These go on listening for as long as the level lasts.
    void HandleOnShowLaterBoard(BoardData* board);
    void HandleOnChangeBoard(BoardData* previous, BoardData* current);
    static Engine::Routine ShowGameUI(float delay);

    BOOST_DESCRIBE_CLASS(GameFSMStateEnter, (), (showGameUIDelay), (), ())
};
