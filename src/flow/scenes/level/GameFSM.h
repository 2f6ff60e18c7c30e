#pragma once

#include <string>

#include "flow/fsm/FSM.h"
#include "flow/scenes/level/GameFSMStateEnter.h"
#include "flow/scenes/level/GameFSMStateLose.h"
#include "flow/scenes/level/GameFSMStateQuit.h"
#include "flow/scenes/level/GameFSMStateRunning.h"
#include "flow/scenes/level/GameFSMStateWin.h"
#include "services/SceneSingleton.h"

namespace Engine {
class StateMachine;
}
class LivesDestroyer;

// Leads through a level: the goals are shown, the board is played, and it ends with a win, a loss or the way out. Finds
// the scene's panels and buttons by their names.
class GameFSM : public SceneSingleton<GameFSM> {
public:
    Engine::Ref<FSM> fsm;
    Engine::Ref<LivesDestroyer> livesDestroyer;

    GameFSMStateEnter stateEnter;
    GameFSMStateRunning stateRunning;
    GameFSMStateWin stateWin;
    GameFSMStateLose stateLose;
    GameFSMStateQuit stateQuit;

    Engine::Ref<Engine::SceneObject> objectivePanel;
    Engine::Ref<Engine::SceneObject> reshufflePanel;
    Engine::Ref<Engine::SceneObject> objectiveCompletedPanel;
    Engine::Ref<Engine::SceneObject> congratulationsPanel;
    Engine::Ref<Engine::SceneObject> gameUI;  // what stands around the board during play
    Engine::Ref<Engine::SceneObject> pauseButton;
    Engine::Ref<Engine::SceneObject> skipFreeFallBtn;
    Engine::Ref<Engine::SceneObject> tutorialsHighlight;
    Engine::Ref<Engine::StateMachine> uIContentAnimator;
    Engine::Ref<Engine::StateMachine> boardAnimator;

    void OnCreate() override;
    void OnStart() override;
    void OnApplicationQuit() override;

    // To the map, or for another try. What has been won meanwhile is paid, and needs none.
    void Leave(GameFSMStateQuitExitType exitType);

    void ShowBoardUI();
    // The board and all around it leave the screen.
    void HideBoardUI();
    // The display moves without its tools as long as the player has none.
    std::string GetUIContentTrigger(const std::string& triggerAction) const;

private:
    BOOST_DESCRIBE_CLASS(GameFSM, (SceneSingleton<GameFSM>),
                         (livesDestroyer, stateEnter, tutorialsHighlight, uIContentAnimator, boardAnimator), (), ())
};
