/*
 * Declares a hint loop whose wait, choice of match and look are separate virtual steps, so a
 * subclass can replace one and keep the rest. The routine handles are shared state: starting and
 * stopping go through them.
 */
#pragma once

#include "engine/objects/Routine.h"
#include "matching/AbstractController.h"
#include "matching/finder/MatchData.h"

namespace Gemvale::Core::Finder {

// Shows a possible move to a player who could make one and hasn't for a while.
class HintsController : public AbstractController {
public:
    // In seconds; the wait for a stable board comes on top of it.
    float timeToShowHint = 20;
    float hintDuration = 1;
    MatchSelectionMode matchSelectionMode = MatchSelectionMode::FIRST;
    bool activateLogging = false;

    void InitializeController() override;
    void Clean() override;

    // Starting begins the wait anew; both end a hint that is on show.
    void StartHintLogic();
    void StopHintLogic();
    void Enable(bool enable);
    void StopLastHintShowing();
    bool ShowingHint() const { return showingHint; }

    // An override that adds handlers has to remove them in its UnsubscriveEvents.
    virtual void SubscribeEvents();
    virtual void UnsubscriveEvents();
    virtual std::shared_ptr<MatchData> SelectMatchDataForHint();
    virtual Engine::Routine WaitForShowHintLogic();
    virtual Engine::Routine ShowVisualHintLogic(std::shared_ptr<MatchData> match);
    virtual void PlayVisualHint(const std::shared_ptr<MatchData>& match);
    virtual void StopVisualHint(const std::shared_ptr<MatchData>& match);

protected:
    Engine::Routine HintLogic();
    void PlayHintShowing();
    void HandleOnGestureRecognized(AbstractTileInput* tileInput);
    // Ends only the look of the hint; the loop and its wait go on.
    void HandleOnStableBoard() { StopLastHintShowing(); }
    void HandleOnGamePaused(bool pause);
    void HandleOnWinBoard(BoardData* board);
    void HandleOnStartBoard(BoardData* board);

    Engine::RoutineHandle showHintLogicCoroutine;
    Engine::RoutineHandle waitForShowHintLogic;
    Engine::RoutineHandle showVisualHintLogic;
    // Stays set after the hint has ended, so StopLastHintShowing may reset the same tiles again.
    std::shared_ptr<MatchData> lastHintMatch;
    bool showingHint = false;  // for subclasses to set

private:
    BOOST_DESCRIBE_CLASS(HintsController, (AbstractController),
                         (timeToShowHint, hintDuration, matchSelectionMode, activateLogging), (), ())
};

}  // namespace Gemvale::Core::Finder
