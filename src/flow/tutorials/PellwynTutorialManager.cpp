#include "flow/tutorials/PellwynTutorialManager.h"

#include "board/level/Match3BoardGameLogic.h"
#include "content/play/QP_BoostersController.h"
#include "content/play/QP_HintsController.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/ui/Canvas.h"
#include "flow/dialogs/DialogManagerSelector.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/tutorials/PellwynTutorialBase.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(PellwynTutorialManager)

Engine::Event<int> PellwynTutorialManager::OnStartAnyAction;
Engine::Event<> PellwynTutorialManager::OnFinishAllActions;

namespace {

constexpr float TimeToFirstStep = 1;

}  // namespace

Engine::SceneObject* PellwynTutorialManager::TutorialRoot() {
    const GameFSM* game = GameFSM::Instance();
    return game && game->tutorialsHighlight ? game->tutorialsHighlight->Root() : nullptr;
}

void PellwynTutorialManager::OnStart() {
    Engine::SceneObject* root = TutorialRoot();
    if (PellwynBlackboard::Instance()->DisableTutorials() || !root) {
        if (!root) Engine::Log::Error("The scene has no place for its tutorial");
        Engine::Destroy(Host());
        return;
    }
    highlightEffect = Engine::LoadTemplate("Levels/Tutorials/Effect_Tutorial_MarkObjective");
    hintsController = ControllerManager::Instance()->GetController<QP_HintsController>();
    boostersController = ControllerManager::Instance()->GetController<QP_BoostersController>();
    if (boostersController) throwHold = Match3Engine::LockHold(boostersController->throwLock);

    for (PellwynTutorialBase* step : GetAll<PellwynTutorialBase>()) {
        step->SetEnabled(false);
        actions.push_back(step);
    }
    if (actions.empty()) return;
    root->SetActive(true);
    Engine::SceneObject* overlay = GameFSM::Instance()->tutorialsHighlight;
    overlay->SetActive(false);
    dialogManagerSelectorPrefab = overlay->GetInChildren<DialogManagerSelector>(true)->Host();
    dialogManagerSelectorPrefab->SetActive(false);
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this, &PellwynTutorialManager::HandleOnStartGame);
    // A swipe before the first step would change the tiles that it is about.
    AbstractTileInput::Instance()->InputFilter = [](auto...) { return false; };
}

void PellwynTutorialManager::HandleOnStartGame() {
    Match3BoardGameLogic::Instance()->OnStartGame.Remove(this, &PellwynTutorialManager::HandleOnStartGame);
    if (hintsController) hintHold = Match3Engine::LockHold(hintsController->blockHintLock);
    MonoBehaviorExtensions::DoAfterSeconds(this, TimeToFirstStep, [this] {
        AbstractTileInput::Instance()->InputFilter = {};
        ExecuteNextAction();
    });
}

void PellwynTutorialManager::ExecuteNextAction() {
    if (actionIdx >= int(actions.size())) {
        OnFinishAllActions();
        Engine::Destroy(Host());
        return;
    }
    if (actionIdx > 0) actions[actionIdx - 1]->SetEnabled(false);
    const auto step = actions[actionIdx++];
    step->SetEnabled(true);
    step->GoBase(this, {this, &PellwynTutorialManager::ExecuteNextAction});
    OnStartAnyAction(actionIdx);
}

bool PellwynTutorialManager::AllowsTool(const Engine::SceneObject* button) const {
    return actionIdx > 0 && actions[actionIdx - 1] && actions[actionIdx - 1]->AllowsTool(button);
}

void PellwynTutorialManager::OnUpdate() {
    const auto* logic = Match3BoardGameLogic::Instance();
    if (logic->IsLevelWon() || (logic->IsReady() && logic->IsGameOver())) {
        Engine::Destroy(Host());
        return;
    }
    // It steps aside for popups: its own camera draws over everything.
    Engine::SceneObject* root = TutorialRoot();
    const auto* popups = PopupManager::Instance();
    if (auto* camera = root ? root->GetInChildren<Engine::Camera>() : nullptr) {
        camera->SetEnabled(!popups || !popups->IsScreenCovered());
    }
}

void PellwynTutorialManager::OnDestroy() {
    if (Engine::SceneObject* root = TutorialRoot()) root->SetActive(false);
    hintHold = {};
    throwHold = {};
    if (auto* input = AbstractTileInput::Existing()) input->InputFilter = {};
}
