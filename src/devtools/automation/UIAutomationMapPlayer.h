#pragma once

#include "devtools/automation/UIAutomationConfig.h"
#include "engine/objects/Routine.h"
#include "flow/fsm/FSM.h"

class MiniGamesUI;

// The bot of the map. It pays for the first task that it can afford, or else goes into the next level; in cut-scenes it
// answers questions, chooses variants, closes popups and skips mini-games.
class UIAutomationMapPlayer : public Engine::Component {
public:
    void SetConfig(const UIAutomationConfig& config);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnStateChanged(FSM* machine, FSM::StateI* previous, FSM::StateI* state);
    void ListenToMiniGame();

    Engine::Routine SpendStarsOrPlay();
    Engine::Routine ChooseVariant();
    Engine::Routine WatchCutScene();
    Engine::Routine AnswerQuestion();
    Engine::Routine WaitForSkipMiniGame(Engine::Ref<MiniGamesUI> panel);

    bool skipTasks = false;
    UIAutomationConfig::CustomizableItemSelector ciSelector{};
    UIAutomationConfig::DialogueOption dialogOption{};
    bool suscribedToSequence = false;  // a mini-game is being seen to
    Engine::RoutineHandle stateCoroutine;

    BOOST_DESCRIBE_CLASS(UIAutomationMapPlayer, (Engine::Component), (), (), ())
};
