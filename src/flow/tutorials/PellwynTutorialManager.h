#pragma once

#include <vector>

#include "core/LockCounter.h"
#include "core/UseFramework.h"
#include "engine/objects/Event.h"
#include "services/SceneSingleton.h"

class DialogManagerSelector;
class PellwynTutorialBase;
class QP_BoostersController;
class QP_HintsController;

// Leads through a level's tutorial: the steps that stand on its object, one after the other. Boosters and hints wait
// until it is over.
class PellwynTutorialManager : public SceneSingleton<PellwynTutorialManager> {
public:
    static Engine::Event<int> OnStartAnyAction;  // its number, from 1
    static Engine::Event<> OnFinishAllActions;

    std::vector<Engine::Ref<PellwynTutorialBase>> actions;
    int actionIdx = 0;  // how many were started
    Engine::Ref<Engine::SceneObject> dialogManagerSelectorPrefab;
    Engine::Ref<Engine::SceneObject> highlightEffect;
    Engine::Ref<QP_HintsController> hintsController;
    Engine::Ref<QP_BoostersController> boostersController;

    // All that tutorials bring onto the screen; none when the scene has nothing of the kind.
    static Engine::SceneObject* TutorialRoot();
    void ExecuteNextAction();
    // Only the one that the step is about; none before the first step, which needs the board as it is.
    bool AllowsTool(const Engine::SceneObject* button) const;

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void HandleOnStartGame();

    Match3Engine::LockHold throwHold;
    Match3Engine::LockHold hintHold;

    BOOST_DESCRIBE_CLASS(PellwynTutorialManager, (SceneSingleton<PellwynTutorialManager>), (), (), ())
};
