/*
 * Sets up the state machine of a level and finds the panels that its states share. OnCreate adds
 * the machine; OnStart looks up the panels, hides them, listens for a pending win and only then
 * enters the first state, which uses all of this. Leave settles a win that is due before it moves
 * to the quit state. The interface around the board comes and goes by animator triggers whose
 * names depend on the unlocked tools.
 */
#include "flow/scenes/level/GameFSM.h"

#include <algorithm>

#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesDestroyer.h"
#include "matching/ControllerManager.h"
#include "services/GameObjectExtensions2.h"
#include "services/state/LocalizationManager.h"

// It loads the level in its OnStart, which whoever asks for the level's goals and limits in theirs relies on.
REGISTER_CLASS(GameFSM, .Order(-50).Single())

void GameFSM::OnCreate() {
    // Added on creation, so that it is there before OnStart changes its state and for listeners
    // such as GameAnalytics.
    fsm = Host()->AddComponent<FSM>();
    // A destroyer set beforehand is kept. None may be found, which GameFSMStateLose allows for.
    if (!livesDestroyer) livesDestroyer = Engine::FindFirst<LivesDestroyer>();
}

void GameFSM::OnStart() {
    Engine::SceneObject* canvas = Engine::Find("GameUI/GameUI-Canvas");
    Engine::SceneObject* hud = Engine::Find("GameUI/GameUI-CanvasGamePanel");
    if (!canvas || !hud) {
        Engine::Log::Error("The level's scene has no interface");
        // No state is entered then, so no level is loaded either.
        return;
    }
    gameUI = hud->Find("GamePanel");
    objectivePanel = TransformExtensions::FindRecursively(canvas, "ObjectivePanel");
    reshufflePanel = TransformExtensions::FindRecursively(canvas, "ReshufflePanel");
    objectiveCompletedPanel = TransformExtensions::FindRecursively(canvas, "ObjectiveCompletedPanel");
    congratulationsPanel = TransformExtensions::FindRecursively(canvas, "CongratulationsPanel");
    skipFreeFallBtn = TransformExtensions::FindRecursively(canvas, "SkipFreeFallBtn");
    skipFreeFallBtn->GetInChildren<Engine::Text>()->SetContent(LocalizationManager::Instance()->GetText("SKIP") +
                                                               " >>");
    for (const auto& part :
         {gameUI, objectivePanel, objectiveCompletedPanel, congratulationsPanel, reshufflePanel, skipFreeFallBtn}) {
        part->SetActive(false);
    }
    // Subscribed before the first state loads and starts the level, so that no win can come too
    // early for it.
    Match3BoardGameLogic::Instance()->OnWinPending.Add(this, &GameFSMStateWin::NoteWin);
    fsm->ChangeState(&stateEnter);
}

// Who closes the game instead of watching the bonus keeps what it has brought until now.
void GameFSM::OnApplicationQuit() {
    if (GameFSMStateWin::IsPaymentDue()) stateWin.Pay();
}

void GameFSM::Leave(GameFSMStateQuitExitType exitType) {
    if (GameFSMStateWin::IsPaymentDue()) {
        // Paid before the change of state, because GameAnalytics listens to that change and asks
        // stateWin whether it has paid.
        stateWin.Pay();
        exitType = GameFSMStateQuitExitType::Map;
    }
    fsm->ChangeState(&stateQuit, exitType);
}

void GameFSM::ShowBoardUI() {
    if (uIContentAnimator) uIContentAnimator->SetTrigger(GetUIContentTrigger("Show"));
}

void GameFSM::HideBoardUI() {
    if (boardAnimator) boardAnimator->SetTrigger("Exit");
    if (uIContentAnimator) uIContentAnimator->SetTrigger(GetUIContentTrigger("Hide"));
}

std::string GameFSM::GetUIContentTrigger(const std::string& triggerAction) const {
    const auto* powerUps = ControllerManager::Instance()->GetController<PowerUpsController>();
    const auto isUnlocked = [](const auto& powerUp) { return powerUp && powerUp->IsUnlocked(); };
    // With at least one tool unlocked "Show" stays "Show"; with none, or without the controller,
    // it becomes "NoPUShow".
    return powerUps && std::ranges::any_of(powerUps->GetPowerUpsAvailables(), isUnlocked) ? triggerAction
                                                                                          : "NoPU" + triggerAction;
}
