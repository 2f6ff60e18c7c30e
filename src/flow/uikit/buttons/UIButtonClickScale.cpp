#include "flow/uikit/buttons/UIButtonClickScale.h"

#include <algorithm>
#include <utility>

#include "engine/animation/StateMachine.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rect.h"
#include "flow/popups/PopupButton.h"
#include "flow/uikit/buttons/UIButtonClick.h"

REGISTER_CLASS(UIButtonClickScale, .Single().Requires<Engine::Button>())

namespace {
constexpr float PressedScale = 0.85f;
constexpr float Duration = 0.2f;
}  // namespace

void UIButtonClickScale::OnCreate() {
    if (auto* click = Get<UIButtonClick>()) click->feedbackDelay = 0.2f;
    if (auto* click = Get<PopupButton>()) click->feedbackDelay = 0.05f;
    Get<Engine::Button>()->SetPressLook(false);
    originalScale = Host()->LocalScale();
    if (const auto* rect = Get<Engine::Rect>(); rect && rect->Pivot() != Engine::Vector2(0.5f, 0.5f)) {
        Engine::Log::Warning("[UIButtonScale] Button " + Name() + " has not centered pivot for animation");
    }
    if (const auto* parent = Host()->Parent()) anim = parent->GetInParents<Engine::StateMachine>();
}

bool UIButtonClickScale::IsDriven() const {
    const auto clicks = GetAll<ClickableControl>();
    return std::any_of(clicks.begin(), clicks.end(), [](const auto* click) { return click->Enabled(); });
}

void UIButtonClickScale::OnPointerDown(const Engine::Pointer&) {
    if (!IsDriven()) return;
    pressed = true;
    FinishPreviousTween();
    if (anim && anim->Enabled()) {
        anim->SetEnabled(false);
        animatorDisabled = true;
    }
    tweener = Engine::ScaleTo(Host(), originalScale * PressedScale, Duration).SetLate();
}

void UIButtonClickScale::OnPointerUp(const Engine::Pointer&) {
    // Also when it was switched off under the finger, as the first click of a double click may do.
    if (!std::exchange(pressed, false)) return;
    FinishPreviousTween();
    tweener = Engine::ScaleTo(Host(), originalScale, Duration)
                  .SetLate()
                  .OnPlay({this, &UIButtonClickScale::GiveBackAnimator});
}

void UIButtonClickScale::OnDisable() {
    GiveBackAnimator();
    // Nobody sees the way back any more, and the next time it is shown it has its size.
    if (std::exchange(pressed, false) || tweener.IsActive()) Host()->SetLocalScale(originalScale);
    FinishPreviousTween();
}

void UIButtonClickScale::FinishPreviousTween() {
    tweener.Kill();
}

void UIButtonClickScale::GiveBackAnimator() {
    if (anim && animatorDisabled) anim->SetEnabled(true);
    animatorDisabled = false;
}
