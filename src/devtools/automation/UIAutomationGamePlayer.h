#pragma once

#include <vector>

#include "core/UseFramework.h"
#include "devtools/automation/UIAutomationConfig.h"
#include "devtools/players/TileSwitchTest.h"
#include "engine/objects/Routine.h"
#include "flow/fsm/FSM.h"

// The bot of the levels. It plays each board for a while, then ends the try as its preset says: by leaving, by losing
// with or without buying moves, and at last by winning.
class UIAutomationGamePlayer : public Engine::Component {
public:
    using EndGameFlow = UIAutomationConfig::EndGameFlow;

    void SetConfig(const UIAutomationConfig& config);
    void SetWinObjective(AbstractWinCondition* wc, int objective);
    // Only moves are set; a clock runs on.
    void SetLoseObjective(AbstractLoseCondition* lc, int objective);

    void OnEnable() override;
    void OnDisable() override;

private:
    void ToggleGameCheats();
    void OnStateChanged(FSM* machine, FSM::StateI* previous, FSM::StateI* state);
    void OnChangeBoard(BoardData* previous, BoardData* current);
    void OnRestartGame();
    void Follow(Engine::Routine routine);
    bool HasEndingLeft() const;

    Engine::Routine PlayBoard(bool isFirstBoard);
    Engine::Routine LeaveByPauseMenu();
    Engine::Routine CollectWin();
    Engine::Routine AnswerLoss();

    bool addGameCheats = false;
    int loseObjective = 0;
    int playtestTimeSeconds = 60;
    std::vector<EndGameFlow> endGameFlow;
    EndGameFlow currentEndGameFlow = EndGameFlow::Retry;
    int currentFlowIdx = 0;
    int movesGiven = 0;
    Engine::Ref<Gemvale::Core::TileSwitchTest> aiPlayer;
    Engine::Ref<Match3BoardGameLogic> logic;
    Engine::RoutineHandle stateCoroutine;

    BOOST_DESCRIBE_CLASS(UIAutomationGamePlayer, (Engine::Component), (), (), ())
};
