#pragma once

#include "engine/objects/Routine.h"
#include "minigames/draganddrop/DragAndDropMinigame.h"

namespace Engine {
class Particles;
class StateMachine;
}  // namespace Engine
class SequenceBaseGraph;

// A piglet runs from bush to bush and is tapped out of three of them; then it dives into a heap of leaves, which the
// player clears away.
class BabyPigMiniGame : public DragAndDropMinigame {
public:
    static constexpr int MAX_TOUCHES = 3;

    // Two of them in a row belong to one bush. The piglet hides at those that name it, and runs through the others.
    struct PigWalkPoints {
        Engine::Ref<Engine::SceneObject> walkPivot;
        Engine::Ref<UIButtonClick> bush;

        BOOST_DESCRIBE_CLASS(PigWalkPoints, (), (walkPivot, bush), (), ())
    };

    Engine::Ref<Engine::SceneObject> followPigMiniGame;
    Engine::Ref<Engine::SceneObject> findPigMiniGame;
    std::vector<Engine::Ref<SequenceGraph>> transitionSequences;
    std::vector<Engine::Ref<SequenceGraph>> followPigInGameSequences;  // at the start, and after each tap but the last
    std::vector<PigWalkPoints> walkablePoints;
    Engine::Ref<Engine::SceneObject> pig;  // drawn looking to the right; its state machine is told "Running"
    Engine::Ref<Engine::StateMachine> bushesAnimator;
    std::string findPigBaloonTextId;

    void PrepareToShow() override;
    void EndActivity() override;
    Engine::SceneObject* ItemTransformToHighlight() override;
    void UIButtonClick_onAnyButtonClick(const std::string& id, UIButtonClick* button) override;

protected:
    void OnImageDragBegin(UIDraggableImage* image) override;
    void OnImageDrop(UIDraggableImage*) override {}
    void OnAllImagesDragged(Engine::Action onDone) override;

private:
    void OnSequenceCompleted(SequencePlayer* player, SequenceBaseGraph* graph);
    void StartAnimateBush(Engine::Action callback);
    void GoToNextStopPoint(Engine::Action callback);
    void AnimToNextPoint(Engine::Action callback);
    void HideIn(UIButtonClick* bush, const Engine::Action& callback);
    void RustleWhileWaiting();
    Engine::Routine StartTransition();
    void RunSequenceOf(const std::vector<Engine::Ref<SequenceGraph>>& sequences, int index);
    void SetRunning(bool isRunning);
    void DisableBushes();
    void TriggerBush(const char* what);

    int touchIndex = 0;
    bool followPigMiniGameActive = false;
    bool toRight = true;
    int pointsofStopIndex = 0;  // where the piglet is, or is running to
    Engine::Ref<Engine::SceneObject> bushActive;
    std::vector<Engine::Ref<Engine::Particles>> pigParticleSystem;

    BOOST_DESCRIBE_CLASS(BabyPigMiniGame, (DragAndDropMinigame),
                         (followPigMiniGame, findPigMiniGame, transitionSequences, followPigInGameSequences,
                          walkablePoints, pig, bushesAnimator, findPigBaloonTextId),
                         (), ())
};

// What the bushes' clips call.
class BabyPigMiniGameBushAnimationEvents : public Engine::Component {
public:
    void StartAnimationPoint();

    BOOST_DESCRIBE_CLASS(BabyPigMiniGameBushAnimationEvents, (Engine::Component), (StartAnimationPoint), (), ())
};
