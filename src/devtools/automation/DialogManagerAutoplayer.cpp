/*
 * Looks for a dialog manager after its own start and after each scene load, then finishes every
 * phrase waitSeconds after its text has ended.
 */
#include "devtools/automation/DialogManagerAutoplayer.h"

#include "engine/objects/Scene.h"
#include "flow/dialogs/DialogManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(DialogManagerAutoplayer)

void DialogManagerAutoplayer::OnCreate() {
    Engine::OnSceneLoaded.Add(this, [this](const std::string&) { StartPolling(); });
}

void DialogManagerAutoplayer::StartPolling() {
    // A manager that is still there after the load would otherwise be hooked twice and finish
    // twice per phrase.
    if (dialogManager) dialogManager->OnPhraseTextEnded.RemoveAll(this);
    dialogManager = nullptr;
    pollCoroutine.Stop();
    pollCoroutine = Engine::StartRoutine(this, Poll());
}

Engine::Routine DialogManagerAutoplayer::Poll() {
    while (!(dialogManager = Engine::FindFirst<DialogManager>(true))) co_await Engine::Seconds(0.2f);
    dialogManager->OnPhraseTextEnded.Add(this, &DialogManagerAutoplayer::OnPhraseTextEnded);
}

void DialogManagerAutoplayer::OnPhraseTextEnded() {
    // Captured by value, because StartPolling may clear the member during the wait.
    MonoBehaviorExtensions::DoAfterSeconds(this, waitSeconds, [screen = dialogManager] {
        if (screen) screen->Finish(false);
    });
}
