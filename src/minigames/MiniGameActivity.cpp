/*
 * Runs the course that mini-games share. Play shows the instruction and subscribes to clicks
 * before the game itself starts; OnMinigameCompleted or GiveUp ends it, and both set isOver and
 * unsubscribe. Beside this it keeps a queue of sequences, so that one graph at a time runs on the
 * player that OnCreate finds or adds. The queue moves on when RunSequence adds to it and when the
 * panel reports a completed graph.
 */
#include "minigames/MiniGameActivity.h"

#include "engine/animation/StateMachine.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/MiniGamesUI.h"
#include "sequences/SequencePlayer.h"
#include "services/GameObjectExtensions2.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(MiniGameActivity, .Requires<SequencePlayer>())

void MiniGameActivity::OnCreate() {
    sequencePlayer = Host()->GetOrAdd<SequencePlayer>();
}

SequencePlayer* MiniGameActivity::Player() const {
    return sequencePlayer;
}

Engine::SceneObject* MiniGameActivity::HighlightPrefab() {
    if (!highlightPrefab) highlightPrefab = Engine::LoadTemplate("Particles/MinigameHighlightInteractionParticles");
    return highlightPrefab;
}

void MiniGameActivity::ShowHint(bool show) {
    Engine::SceneObject* target = show ? ItemTransformToHighlight() : nullptr;
    // The effect is made at the first hint and then reused. Without a target, because the hint
    // ends or the game names none, it is only switched off.
    if (target) {
        if (!hintEffect) hintEffect = Engine::Instantiate(HighlightPrefab());
        TransformExtensions::PositionOnParent(hintEffect, target, true);
        hintEffect->SetLocalPosition({0, 0, -0.1f});
    }
    if (hintEffect) hintEffect->SetActive(target != nullptr);
}

void MiniGameActivity::Play() {
    minigamesUI->SetBalloonText(initialBaloonTextId);
    SubscribeToEvents(true);
    StartActivity();
}

void MiniGameActivity::SubscribeToEvents(bool subscribe) {
    // A second subscription is refused, so the handler is added once at most. Unsubscribing has no
    // such condition.
    if (subscribe && subscribedToEvents) return Engine::Log::Error("Already subscribed");
    subscribedToEvents = subscribe;
    if (subscribe) {
        UIButtonClick::onAnyButtonClick.Add(this, &MiniGameActivity::UIButtonClick_onAnyButtonClick);
    } else {
        UIButtonClick::onAnyButtonClick.Remove(this, &MiniGameActivity::UIButtonClick_onAnyButtonClick);
    }
}

void MiniGameActivity::OnMinigameCompleted() {
    // GiveUp sets the same flag, so a win that WinAfter has already scheduled does nothing when it
    // falls due after a skip.
    if (std::exchange(isOver, true)) return;
    SubscribeToEvents(false);
    SoundManager::Play("MapBuilding");
    SetTrigger("Won");
    OnCompleted();
}

void MiniGameActivity::WinAfter(float seconds) {
    MonoBehaviorExtensions::DoAfterSeconds(this, seconds, {this, &MiniGameActivity::OnMinigameCompleted});
}

void MiniGameActivity::GiveUp() {
    isOver = true;
    waitingSequences.clear();
    SubscribeToEvents(false);
}

void MiniGameActivity::RunSequence(SequenceGraph* graph) {
    // A null graph is passed over, so games may hand in a reference that was left unset.
    if (!graph || minigamesUI->IsHiding()) return;
    waitingSequences.emplace_back(graph);
    RunNextSequence();
}

void MiniGameActivity::RunNextSequence() {
    // While a graph plays, the new one just stays in the queue; the call that follows the
    // completion picks it up.
    if (waitingSequences.empty() || sequencePlayer->CurrentGraph()) return;
    SequenceGraph* next = waitingSequences.front();
    // Taken out before it runs, so that a call to RunNextSequence made during the start can't find
    // the same graph again.
    waitingSequences.pop_front();
    sequencePlayer->Run(next);
}

void MiniGameActivity::SetTrigger(std::string_view name) const {
    if (auto* machine = Get<Engine::StateMachine>()) machine->SetTrigger(name);
}
