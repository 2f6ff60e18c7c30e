/*
 * Plays the scene's FinalPartyController as the bonus phase of a won level and reports back
 * through the callback when the party has stopped running or its controller is gone. DoActions
 * picks one of two routines: the party needs both the board's setting and a controller in the
 * scene, and without either the other routine just waits and finishes, so the caller isn't left
 * hanging.
 */
#include "board/level/FinalPartyWinExtraAction.h"

#include "board/level/Match3BoardGameLogic.h"
#include "elements/bonus/FinalPartyController.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(FinalPartyWinExtraAction)

void FinalPartyWinExtraAction::DoActions(Finished callback) {
    const bool hasParty =
        Match3BoardGameLogic::Instance()->FinalPartyEnabled() && Engine::FindFirst<FinalPartyController>();
    Engine::StartRoutine(this, hasParty ? DoActionsCoroutine(callback) : DoFailActionsCoroutine(callback));
}

Engine::Routine FinalPartyWinExtraAction::DoActionsCoroutine(Finished callback) {
    const Engine::Ref<FinalPartyController> party = Engine::FindFirst<FinalPartyController>();
    co_await Engine::Seconds(0.1f);
    if (party) party->Play(true, {});
    // The controller may be destroyed during the party, and its absence also ends the wait.
    co_await Engine::Until([party] { return !party || !party->isRunning; });
    Finish(callback);
}

Engine::Routine FinalPartyWinExtraAction::DoFailActionsCoroutine(Finished callback) {
    co_await Engine::Seconds(timeToEndWhenNotEnabled);
    Finish(callback);
}

}  // namespace Gemvale::Core::Data
