#include "flow/uikit/buttons/ClickableControl.h"

#include "engine/register/Register.h"
#include "engine/ui/Button.h"
#include "flow/uikit/buttons/UIButtonClickScale.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(ClickableControl)

const std::string& ClickableControl::Id() {
    if (id.empty()) id = Name();
    return id;
}

void ClickableControl::OnStart() {
    Id();
    if (animated && Get<Engine::Button>()) Host()->GetOrAdd<UIButtonClickScale>();
}

void ClickableControl::OnPointerDown(const Engine::Pointer&) {
    ignoreClick = false;
}

void ClickableControl::OnDrag(const Engine::Pointer&) {
    ignoreClick = true;
}

void ClickableControl::OnPointerUp(const Engine::Pointer&) {
    if (ignoreClick || waitingDelay.IsRunning() || !AcceptsClick()) return;
    if (const auto* button = Get<Engine::Button>(); button && !button->Interactable()) return;
    if (feedbackDelay > 0) {
        waitingDelay = MonoBehaviorExtensions::DoAfterSeconds(this, feedbackDelay, {this, &ClickableControl::Report});
        OnAccepted();
    } else {
        Report();
        OnAccepted();
    }
}

void ClickableControl::PlayClickSound() const {
    if (mute) return;
    if (auto* sound = SoundManager::Instance()) sound->PlaySound(soundEventClick);
}
