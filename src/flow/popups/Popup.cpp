/*
 * Gives popups their default entry, exit and reaction to the back key. PopupManager moves the
 * state along and calls AnimateIn and AnimateOut; this code picks the clips and tells how long an
 * exit lasts. Close hands the popup over to PopupManager::Done.
 */
#include "flow/popups/Popup.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/input/Input.h"
#include "engine/register/Register.h"
#include "flow/popups/PopupManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(Popup)

void Popup::OnUpdate() {
    const bool back = Engine::Input::KeyReleased(Engine::Key::Escape);
    // Only Idle counts, so a key released during the entry or the exit is ignored.
    if (back && state == State::Idle && closeOnBackgroundClicked) OnPopupPanelButtonClick("close");
}

void Popup::OnPopupPanelButtonClick(const std::string&) {}

void Popup::AnimateIn(Engine::Action onDone) {
    if (!showAnimation) showAnimation = Engine::Load<Engine::Clip>("PopupIn");
    // The player is set up on the first entry only; a popup that comes back reuses it.
    if (!animation) {
        animation = Host()->GetOrAdd<Engine::ClipPlayer>();
        animation->SetPlaysAutomatically(false);
        if (showAnimation) animation->AddClip(showAnimation, SHOW_ANIM_NAME);
        if (hideAnimation) animation->AddClip(hideAnimation, HIDE_ANIM_NAME);
    }
    MonoBehaviorExtensions::DoAfterAnimation(this, animation, SHOW_ANIM_NAME, 1, std::move(onDone));
}

void Popup::AnimateOut(Engine::Action onDone) {
    // Without a player AnimateIn never ran here, so there is nothing to play back.
    if (!animation) return onDone();
    const bool byHideClip = LeavesByHideClip();
    MonoBehaviorExtensions::DoAfterAnimation(this, animation, byHideClip ? HIDE_ANIM_NAME : SHOW_ANIM_NAME,
                                             byHideClip ? 1 : -1, std::move(onDone));
}

float Popup::ExitTime() {
    if (!animation) return 0;
    if (LeavesByHideClip()) return animation->State(HIDE_ANIM_NAME)->Length();
    const Engine::ClipState* show = animation->State(SHOW_ANIM_NAME);
    if (!show) return 0;
    // An entry cut short runs back from where it stands: stopped at 0.2 of a 0.5 clip, it takes
    // 0.2 to leave.
    return EntryAnimOver() ? show->Length() : show->Time();
}

void Popup::GetAnimationClips(std::vector<Engine::Clip*>& results) {
    // Either entry may be null: a template can omit both clips, and "PopupIn" is loaded only by
    // AnimateIn.
    results.push_back(showAnimation);
    results.push_back(hideAnimation);
}

bool Popup::InBackground() const {
    // Also true for a popup that is closing, since Hide has cleared the front by then.
    return PopupManager::Front() != this;
}

bool Popup::EntryAnimOver() const {
    if (!animation || !animation->IsPlaying()) return true;
    const Engine::ClipState* show = animation->State(SHOW_ANIM_NAME);
    // Time becomes frames: with frameCompleted 15 at 30 frames a second, the entry is over from
    // 0.5 seconds on. The default of -1 is reached at once.
    return !show || show->Time() * show->Clip()->FrameRate() >= float(frameCompleted);
}

bool Popup::LeavesByHideClip() const {
    return EntryAnimOver() && animation->State(HIDE_ANIM_NAME);
}

void Popup::ShowPart(const Engine::Ref<Engine::SceneObject>& part, bool visible) {
    if (part) part->SetActive(visible);
}

void Popup::Close(Engine::Action onDone) {
    if (PopupManager* manager = PopupManager::Instance()) manager->Done(this, std::move(onDone));
}
