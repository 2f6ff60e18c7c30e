#include "flow/uikit/buttons/ClickableControl.h"

#include <utility>

#include "engine/register/Register.h"
#include "engine/ui/Button.h"
#include "flow/popups/PopupManager.h"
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
    frontAtPress = PopupManager::Front();
}

void ClickableControl::OnDrag(const Engine::Pointer&) {
    ignoreClick = true;
}

void ClickableControl::OnPointerUp(const Engine::Pointer&) {
    // Some only deliver the release.
    const Engine::Ref<Popup> front = std::exchange(frontAtPress, std::nullopt).value_or(PopupManager::Front());
    if (ignoreClick || waitingDelay.IsRunning() || !IsStillMeant(front)) return;
    if (const auto* button = Get<Engine::Button>(); button && !button->Interactable()) return;
    if (feedbackDelay > 0) {
        const auto report = [this, front] {
            if (IsStillMeant(front)) Report();
        };
        waitingDelay = MonoBehaviorExtensions::DoAfterSeconds(this, feedbackDelay, {this, report});
        OnAccepted();
    } else {
        Report();
        OnAccepted();
    }
}

// The first of two quick clicks may have closed a popup meanwhile, or opened one over this.
bool ClickableControl::IsStillMeant(const Engine::Ref<Popup>& frontAtPress) const {
    const Popup* front = PopupManager::Front();
    return AcceptsClick() && (!front || front == frontAtPress);
}

void ClickableControl::PlayClickSound() const {
    if (mute) return;
    if (auto* sound = SoundManager::Instance()) sound->PlaySound(soundEventClick);
}
