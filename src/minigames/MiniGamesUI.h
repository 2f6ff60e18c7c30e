#pragma once

#include <string>

#include "engine/input/Pointer.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Engine {
class Collider;
class Text;
}  // namespace Engine
class MiniGameActivity;
class SequenceBaseGraph;
class SequenceGraph;
class SequencePlayer;
class UIAnimations;
class UIButtonClick;

// The map's one panel for mini-games. It comes in with a game, plays the intro, hands over to the player with an
// instruction, a skip button and a hint for the idle, plays the outro when the game is won, and goes. Its object is
// active just as long.
class MiniGamesUI : public Engine::Component, public Engine::ColliderPressHandler {
public:
    Engine::Ref<UIButtonClick> skipButton;
    Engine::Ref<MiniGameActivity> minigame;

    // Calls back, with whether it was skipped, when the panel has gone. Does nothing while a game is shown.
    void Show(const MiniGameActivity* minigamePrefab, SequenceGraph* intro, SequenceGraph* outro,
              Engine::Callback<bool> whenDone);
    void Hide(bool skipped);
    bool IsInIntro() const { return phase == Phase::Intro; }
    bool IsHiding() const { return phase == Phase::Hiding; }
    void SetBalloonText(const std::string& textKey);
    void PrepareUIForDialogs(bool dialogsVisible);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnColliderPressed() override;
    void OnColliderReleased() override;

private:
    enum class Phase { Intro, Playing, Outro, Hiding };

    void OnSequenceCompleted(SequencePlayer* player, SequenceBaseGraph* graph);
    void BeginPlay();
    void EndPlay(Phase next);
    void OnGameWon();
    void OnSkip(const std::string& id, UIButtonClick* button);
    void HideHint();
    Engine::Routine ShowHintChecker();
    Engine::Routine Leave(bool skipped);
    void Close(bool skipped);

    float timeToEnableHint = 15;
    Engine::Ref<Engine::SceneObject> minigamePivot;
    Engine::Ref<Engine::SceneObject> balloonPivot;
    Engine::Ref<Engine::Text> balloonText;

    Engine::Ref<UIAnimations> animation;
    Engine::Ref<Engine::Collider> hintCollider;  // hears of every press, whatever lies above it
    Engine::Ref<SequenceGraph> introSeq, outroSeq;
    Engine::Callback<bool> onDone;
    Phase phase = Phase::Intro;
    Engine::RoutineHandle hintChecker;
    float elapsedSinceLastInteraction = 0;  // stands still while it is negative
    bool hintVisible = false;
    bool isPressed = false;

    BOOST_DESCRIBE_CLASS(MiniGamesUI, (Engine::Component), (skipButton), (),
                         (timeToEnableHint, minigamePivot, balloonPivot, balloonText))
};
