/*
 * Declares a win action with two alternative routines, one that runs the party and one that stands
 * in for it when there is none.
 */
#pragma once

#include "board/level/WinExtraAction.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::Data {

// Leaves the bonus phase to the level's FinalPartyController.
class FinalPartyWinExtraAction : public WinExtraAction {
public:
    // Seconds to wait before finishing when no party can be played.
    float timeToEndWhenNotEnabled = 1;

    void DoActions(Finished callback) override;
    virtual Engine::Routine DoActionsCoroutine(Finished callback);
    virtual Engine::Routine DoFailActionsCoroutine(Finished callback);

private:
    BOOST_DESCRIBE_CLASS(FinalPartyWinExtraAction, (WinExtraAction), (timeToEndWhenNotEnabled), (), ())
};

}  // namespace Gemvale::Core::Data
