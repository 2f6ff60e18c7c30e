/*
 * Runs the bonus phase in a fixed order: StartActions reads the current conditions, announces the
 * start and calls DoActions, the step to override, which here finishes at once.
 */
#include "board/level/WinExtraAction.h"

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(WinExtraAction)

AbstractLoseCondition* WinExtraAction::SpareLimit() {
    const Match3BoardGameLogic* logic = Match3BoardGameLogic::Instance();
    return logic->IsGlobalLoseCondition() && !logic->IsGameOver() ? nullptr : logic->CurrentLoseCondition();
}

void WinExtraAction::Init() {
    WinCondition = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    LoseCondition = SpareLimit();
    FinishCallback = {};
}

void WinExtraAction::StartActions(Finished onWinExtraActionFinishedCallback) {
    Init();
    OnStartWinExtraAction(this);
    // Stored after Init, which empties it, and before DoActions, which hands it to Finish.
    FinishCallback = onWinExtraActionFinishedCallback;
    DoActions(onWinExtraActionFinishedCallback);
}

void WinExtraAction::DoActions(Finished) {
    Finish(FinishCallback);
}

void WinExtraAction::Finish(Finished callback) {
    // Listeners of the finish event are called after the callback has returned.
    callback(this);
    OnFinishWinExtraAction(this);
}

}  // namespace Gemvale::Core::Data
