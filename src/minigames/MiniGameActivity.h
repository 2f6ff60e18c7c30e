#pragma once

#include <deque>
#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

class MiniGamesUI;
class SequenceGraph;
class SequencePlayer;
class UIButtonClick;

// The root of every mini-game. The panel makes it, prepares it, lets it play after its intro and ends it; the game says
// when it is won. All that is said meanwhile runs on a sequence player of its own.
class MiniGameActivity : public Engine::Component {
public:
    Engine::Event<> OnCompleted;

    bool canBeSkipped = true;
    std::string initialBaloonTextId;
    Engine::Ref<MiniGamesUI> minigamesUI;

    SequencePlayer* Player() const;
    Engine::SceneObject* HighlightPrefab();

    // Once, before the panel comes in.
    virtual void PrepareToShow() = 0;
    virtual void StartActivity() {}
    // When the panel begins to go, after a win or a skip. It doesn't come when the map is left.
    virtual void EndActivity() {}
    virtual void ShowHint(bool show);
    // What the player should touch now, or none.
    virtual Engine::SceneObject* ItemTransformToHighlight() = 0;
    // Every click of any button, between the beginning of play and the win.
    virtual void UIButtonClick_onAnyButtonClick(const std::string& /*id*/, UIButtonClick* /*button*/) {}

    void Play();
    void SubscribeToEvents(bool subscribe);
    // The win. It counts once, and not after a skip. A state machine on the root gets the trigger "Won".
    void OnMinigameCompleted();
    // The skip: no click, win or sequence comes after it.
    void GiveUp();
    // Won or given up.
    bool IsOver() const { return isOver; }

    // The way to start a graph: at once, or behind those that play and wait already.
    void RunSequence(SequenceGraph* graph);
    // For the panel, when a graph has completed.
    void RunNextSequence();

    void OnCreate() override;

protected:
    void WinAfter(float seconds);
    // Of the state machine on the root, if there is one.
    void SetTrigger(std::string_view name) const;

private:
    Engine::Ref<Engine::SceneObject> highlightPrefab;
    Engine::Ref<Engine::SceneObject> hintEffect;
    Engine::Ref<SequencePlayer> sequencePlayer;
    std::deque<Engine::Ref<SequenceGraph>> waitingSequences;
    bool subscribedToEvents = false;
    bool isOver = false;

    BOOST_DESCRIBE_CLASS(MiniGameActivity, (Engine::Component), (canBeSkipped, initialBaloonTextId), (),
                         (highlightPrefab))
};
