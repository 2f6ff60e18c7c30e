/*
 * Carries one mini-game at a time through the phases Intro, Playing, Outro and Hiding. Show
 * creates the game and starts its intro after the show animation. OnSequenceCompleted hears of the
 * completed graphs of the game's player: the intro's end begins play, the outro's end hides the
 * panel. A win starts the outro, while the skip button goes straight to Hide, whose routine leads
 * to Close and the callback. The hint routine, the presses and the dialogs share one idle counter.
 */
#include "minigames/MiniGamesUI.h"

#include <limits>

#include "engine/animation/StateMachine.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/MiniGameActivity.h"
#include "sequences/SequencePlayer.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(MiniGamesUI, .Requires<Engine::BoxCollider>())

namespace {

// Negative, so that ShowHintChecker neither counts on from it nor finds the waiting time reached.
// The count goes on only after the field has been set to 0 again.
constexpr float Frozen = std::numeric_limits<float>::lowest();

// Skips what is being said, also a phrase that is only about to come, and waits until its screen has gone.
Engine::Routine BreakOff(Engine::Ref<SequencePlayer> player) {
    const Engine::Ref<DialogManager> screen = DialogManager::Instance();
    // One call to Skip needn't end the graph, so it is repeated each frame. If there is no active
    // dialog screen, the loop is passed over and Stop alone ends the graph.
    while (player->CurrentGraph() && screen && screen->Host()->ActiveSelf()) {
        screen->Skip();
        co_await Engine::NextFrame();
    }
    player->Stop();
}

}  // namespace

void MiniGamesUI::OnCreate() {
    animation = Get<UIAnimations>();
    hintCollider = Get<Engine::BoxCollider>();
    // Presses matter to the hint only during play: BeginPlay switches the collider on and EndPlay
    // switches it off.
    hintCollider->SetEnabled(false);
    const std::string skip = LocalizationManager::Instance()->GetText("SKIP");
    skipButton->GetInChildren<Engine::Text>(true)->SetContent(Engine::Format("{0} >>", skip));
}

void MiniGamesUI::OnEnable() {
    skipButton->onClick.Add(this, &MiniGamesUI::OnSkip);
}

void MiniGamesUI::OnDisable() {
    if (skipButton) skipButton->onClick.Remove(this, &MiniGamesUI::OnSkip);
}

void MiniGamesUI::Show(const MiniGameActivity* minigamePrefab, SequenceGraph* intro, SequenceGraph* outro,
                       Engine::Callback<bool> whenDone) {
    // The callback of a refused call is dropped with it and won't be called.
    if (Host()->ActiveSelf()) return;
    phase = Phase::Intro;
    hintVisible = isPressed = false;
    skipButton->Host()->SetActive(false);
    balloonPivot->SetActive(false);
    balloonText->SetContent("");
    onDone = std::move(whenDone);
    introSeq = intro;
    outroSeq = outro;

    minigame = Engine::Instantiate(minigamePrefab, minigamePivot);
    // Must be set before anything is run, because RunSequence and Play reach the panel through it.
    minigame->minigamesUI = this;
    Host()->SetActive(true);
    // Before the game subscribes: play has begun by the time it hears of the intro's end.
    minigame->Player()->OnSequenceGraphStarted.Add(this, [this](SequencePlayer*) { PrepareUIForDialogs(true); });
    minigame->Player()->OnSequenceGraphCompleted.Add(this, &MiniGamesUI::OnSequenceCompleted);
    minigame->PrepareToShow();
    minigame->OnCompleted.Add(this, &MiniGamesUI::OnGameWon);
    animation->PlayShowAnimation({this, [this] { minigame->RunSequence(introSeq); }});
}

void MiniGamesUI::SetBalloonText(const std::string& textKey) {
    balloonText->SetContent(LocalizationManager::Instance()->GetText(textKey));
}

void MiniGamesUI::PrepareUIForDialogs(bool dialogsVisible) {
    elapsedSinceLastInteraction = dialogsVisible || isPressed ? Frozen : 0;
    // At the intro's end the phase is still Intro here, so the balloon stays hidden until
    // BeginPlay shows it.
    balloonPivot->SetActive(!dialogsVisible && phase == Phase::Playing);
}

void MiniGamesUI::OnSequenceCompleted(SequencePlayer*, SequenceBaseGraph* graph) {
    PrepareUIForDialogs(false);
    if (graph == introSeq) {
        BeginPlay();
    } else if (graph == outroSeq) {
        Hide(false);
    }
    // Reached after every graph, so that what waits behind it gets its turn. A sequence from the
    // middle of the game matches neither branch and needs only this.
    minigame->RunNextSequence();
}

void MiniGamesUI::BeginPlay() {
    // An intro that is broken off by Hide may still complete, when the phase is Hiding already.
    // Play must not begin then.
    if (phase != Phase::Intro) return;
    phase = Phase::Playing;
    skipButton->Host()->SetActive(minigame->canBeSkipped);
    balloonPivot->SetActive(true);
    hintCollider->SetEnabled(true);
    hintChecker = Engine::StartRoutine(this, ShowHintChecker());
    minigame->Play();  // last, because it may start a sequence
}

// Comes twice for a won game, first with Outro and then with Hiding. The second pass finds the
// hint and the controls off already.
void MiniGamesUI::EndPlay(Phase next) {
    phase = next;
    hintChecker.Stop();
    HideHint();
    hintCollider->SetEnabled(false);
    skipButton->Host()->SetActive(false);
    balloonPivot->SetActive(false);
}

void MiniGamesUI::OnGameWon() {
    EndPlay(Phase::Outro);
    animation->MyController()->SetTrigger("Won");
    minigame->RunSequence(outroSeq);
}

void MiniGamesUI::OnSkip(const std::string&, UIButtonClick*) {
    Hide(true);
}

void MiniGamesUI::Hide(bool skipped) {
    // Lets only the first call through, so EndActivity and the callback come once for a game.
    if (!minigame || IsHiding()) return;
    EndPlay(Phase::Hiding);
    if (skipped) {
        for (auto* cloud : minigame->GetAllInChildren<Engine::Particles>(true)) cloud->Host()->SetActive(false);
        // Before Leave breaks off the running graph: its completion asks for the next one and must
        // find the queue empty.
        minigame->GiveUp();
    }
    minigame->EndActivity();
    Engine::StartRoutine(this, Leave(skipped));
}

Engine::Routine MiniGamesUI::Leave(bool skipped) {
    // After a win the outro has just completed, so there is nothing to break off.
    if (skipped) co_await BreakOff(minigame->Player());
    animation->PlayHideAnimation({this, [this, skipped] { Close(skipped); }});
}

void MiniGamesUI::Close(bool skipped) {
    Host()->SetActive(false);
    // The reference is emptied first, so that a release of the pointer which comes later finds no
    // game.
    Engine::DestroyNow(std::exchange(minigame, nullptr)->Host());
    Engine::Resources::ReleaseUnused();
    // Emptied before it is called, because the callback may lead to another Show, which stores a
    // new one. The panel is inactive by now and would accept it.
    std::exchange(onDone, {})(skipped);
}

Engine::Routine MiniGamesUI::ShowHintChecker() {
    elapsedSinceLastInteraction = 0;
    while (true) {
        // The count rises by 1 a second, so with 15 the hint comes after the fifteenth step. The
        // exchange is reached only then, and lets the hint start once until HideHint clears the
        // flag.
        if (elapsedSinceLastInteraction >= timeToEnableHint && !std::exchange(hintVisible, true)) {
            minigame->ShowHint(true);
        }
        co_await Engine::Seconds(1);
        // Looked at after the wait, since a press or a dialog may have frozen the count in the
        // meantime.
        if (elapsedSinceLastInteraction >= 0) elapsedSinceLastInteraction += 1;
    }
}

void MiniGamesUI::HideHint() {
    if (std::exchange(hintVisible, false)) minigame->ShowHint(false);
}

void MiniGamesUI::OnColliderPressed() {
    isPressed = true;
    HideHint();
    elapsedSinceLastInteraction = Frozen;
}

// A tap that leads a conversation on must not set the count going.
void MiniGamesUI::OnColliderReleased() {
    isPressed = false;
    if (minigame && !minigame->Player()->CurrentGraph()) elapsedSinceLastInteraction = 0;
}
