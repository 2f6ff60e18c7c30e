#pragma once

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

enum class GameFSMStateLoseReason {
    EndOfMoves,     // or of the time
    ExplicitRetry,  // the player left when a life was at stake
    ExplicitQuit    // the player left before that
};
BOOST_DESCRIBE_ENUM(GameFSMStateLoseReason, EndOfMoves, ExplicitRetry, ExplicitQuit)

// The player is offered a way on: more moves for coins, then another try.
class GameFSMStateLose : public FSM::State1Param<GameFSMStateLoseReason> {
public:
    using LoseReason = GameFSMStateLoseReason;

    LoseReason loseReason = LoseReason::EndOfMoves;

    static int ContinueCost();
    static int ExtraMoves();  // that it buys

    void Enter(LoseReason reason) override;
    void ShowRetryIfPossible(float delay);

private:
    void Continue();
    void GoOnPlaying(int extraMoves);
    static void ShowRetry();

    Match3Engine::LockHold inputHold;  // until play goes on, with its new moves
};
