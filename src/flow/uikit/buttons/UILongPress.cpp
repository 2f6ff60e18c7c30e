/*
 * Follows one press at a time and decides whether it was a tap, a finished long press or a
 * broken-off one. OnPointerDown starts the routine FollowPress, which calls Advance once a frame;
 * the release and the drag merely leave a mark in pointerDown or phase for it to find, and
 * EndPress then tells the outcome. UILongPressScale and LongPressFeedback know of it through the
 * static events alone, so they hear of presses on other objects as well.
 */
#include "flow/uikit/buttons/UILongPress.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(UILongPress)
REGISTER_CLASS(UILongPressScale)
REGISTER_CLASS(LongPressFeedback)

Engine::Event<UILongPress*> UILongPress::OnAnyLongPressStarted;
Engine::Event<UILongPress*, float> UILongPress::OnAnyLongPressUpdated;
Engine::Event<UILongPress*> UILongPress::OnAnyLongPressFinished;
Engine::Event<UILongPress*> UILongPress::OnAnyLongPressCanceled;

void UILongPress::OnStart() {
    // It would take every release for a click.
    if (auto* click = Get<UIButtonClick>()) click->SetEnabled(false);
}

void UILongPress::OnPointerDown(const Engine::Pointer& pointer) {
    // Another finger is ignored until EndPress has cleared the gesture.
    if (currentGesture) return;
    currentGesture = pointer;
    pointerDown = true;
    Engine::StartRoutine(this, FollowPress());
}

void UILongPress::OnPointerUp(const Engine::Pointer& pointer) {
    if (pointer == currentGesture) pointerDown = false;
}

void UILongPress::OnBeginDrag(const Engine::Pointer& pointer) {
    // A drag that begins before the long press has started ends in silence: no cancel event, and
    // no click either.
    if (pointer == currentGesture) Cancel();
}

// Cancel overwrites the phase from outside, so previous keeps the one in which the last frame
// ended. EndPress needs it to tell a long press that was under way, which has to be called off,
// from one that was never announced.
Engine::Routine UILongPress::FollowPress() {
    gestureTimestamp = Engine::Time::RealNow();
    phase = Phase::Detecting;
    Phase previous = phase;
    const auto isOpen = [this] { return phase == Phase::Detecting || phase == Phase::Started; };
    while (isOpen() && pointerDown) {
        Advance();
        if (!isOpen()) break;
        previous = phase;
        co_await Engine::NextFrame();
    }
    EndPress(previous);
}

void UILongPress::Advance() {
    // Time past the first 0.15 s. For a press at 10.0, the start comes just after 10.15, progress
    // is 0.5 at 10.5 (0.35 / 0.7), and the end is reached at about 10.85. A call moves on by one
    // phase at most, so even after a very slow frame the start is told before the finish.
    const float held = Engine::Time::RealNow() - gestureTimestamp - MinTimeForEvaluate;
    if (phase == Phase::Started) {
        const float progress = std::clamp(held / LongPressGestureDuration, 0.0f, 1.0f);
        if (progress >= 1) {
            phase = Phase::Finished;
        } else {
            OnLongPressUpdated(this, progress);
            OnAnyLongPressUpdated(this, progress);
        }
    } else if (held > 0) {
        phase = Phase::Started;
        OnLongPressStarted(this);
        OnAnyLongPressStarted(this);
    }
}

void UILongPress::EndPress(Phase previous) {
    // Cleared before the events, so their listeners find no current gesture and a new press can be
    // taken up. The click still needs the pointer, hence the copy.
    const Engine::Pointer gesture = std::exchange(currentGesture, nullptr);
    if (phase == Phase::Finished) {
        OnLongPressFinished(this);
        OnAnyLongPressFinished(this);
    } else if (previous == Phase::Started) {
        OnLongPressCanceled(this);
        OnAnyLongPressCanceled(this);
    } else if (phase == Phase::Detecting) {
        // Released before the long press started: a tap. The click is called directly, as OnStart
        // has disabled it.
        if (auto* click = Get<UIButtonClick>()) click->OnPointerUp(gesture);
    }
}

void UILongPressScale::OnCreate() {
    // Both scales are worked out from this one, so repeated presses don't add up: a scale of 1
    // goes to 0.95 and back to 1 each time.
    myScale = Host()->LocalScale();
    UILongPress::OnAnyLongPressStarted.Add(this, &UILongPressScale::OnStarted);
    UILongPress::OnAnyLongPressFinished.Add(this, &UILongPressScale::OnEnded);
    UILongPress::OnAnyLongPressCanceled.Add(this, &UILongPressScale::OnEnded);
}

void UILongPressScale::OnStarted(UILongPress* press) {
    // The event comes from every UILongPress; only the one on the same object counts.
    if (press->Host() == Host()) Host()->SetLocalScale(myScale * scaleRatio);
}

void UILongPressScale::OnEnded(UILongPress* press) {
    if (press->Host() == Host()) Host()->SetLocalScale(myScale);
}

void LongPressFeedback::OnCreate() {
    rootPivot = Host()->Find("Pivot");
    if (rootPivot) rootPivot->SetActive(false);
    if (cam) return;
    // Without one of its own, the camera that shows it.
    const auto* canvas = GetInParents<Engine::Canvas>();
    cam = canvas ? canvas->RootCanvas().Camera() : Engine::MainCamera();
}

void LongPressFeedback::OnEnable() {
    // Whatever is added here has to be removed in OnDisable, or a disabled ring would go on
    // reacting to presses.
    UILongPress::OnAnyLongPressStarted.Add(this, &LongPressFeedback::OnStarted);
    UILongPress::OnAnyLongPressUpdated.Add(this, &LongPressFeedback::OnUpdated);
    UILongPress::OnAnyLongPressFinished.Add(this, &LongPressFeedback::OnFinished);
    UILongPress::OnAnyLongPressCanceled.Add(this, &LongPressFeedback::OnCanceled);
}

void LongPressFeedback::OnDisable() {
    UILongPress::OnAnyLongPressStarted.Remove(this, &LongPressFeedback::OnStarted);
    UILongPress::OnAnyLongPressUpdated.Remove(this, &LongPressFeedback::OnUpdated);
    UILongPress::OnAnyLongPressFinished.Remove(this, &LongPressFeedback::OnFinished);
    UILongPress::OnAnyLongPressCanceled.Remove(this, &LongPressFeedback::OnCanceled);
}

void LongPressFeedback::OnStarted(UILongPress* press) {
    if (cam) {
        // The finger's place as a share of the screen: 540 on a width of 1080 gives 0.5. The
        // gesture is still set during the start event, which this relies on.
        const Engine::Vector2 point = press->CurrentGesture()->position / Engine::Screen::Size();
        const float depth = Host()->Position().z - cam->Host()->Position().z;
        Host()->SetPosition(cam->ViewportToWorld(Engine::Vector3(point, depth)));
    }
    if (auto* sound = SoundManager::Instance()) sound->PlaySound(SoundEvents::UI_LONG_PRESS);
    // Emptied before it is shown, as the last press may have left the ring full.
    if (pivot) pivot->SetFillAmount(0);
    if (rootPivot) rootPivot->SetActive(true);
    ResetTriggers();
    if (auto* animations = Get<UIAnimations>()) animations->PlayShowAnimation();
}

void LongPressFeedback::OnUpdated(UILongPress*, float progress) {
    if (pivot) pivot->SetFillAmount(progress);
}

void LongPressFeedback::OnFinished(UILongPress*) {
    // Updates stop short of 1, so the full ring has to be set here.
    if (pivot) pivot->SetFillAmount(1);
    Stop();
}

void LongPressFeedback::OnCanceled(UILongPress*) {
    if (auto* sound = SoundManager::Instance()) sound->PlaySound(SoundEvents::UI_LONG_PRESS_CANCEL);
    Stop();
}

void LongPressFeedback::Stop() {
    ResetTriggers();
    const Engine::Action hide{this, [this] {
                                  if (rootPivot) rootPivot->SetActive(false);
                              }};
    if (auto* animations = Get<UIAnimations>()) {
        // The ring is switched off by the callback, not at once, or the hide animation would not
        // be seen.
        animations->PlayHideAnimation(hide);
    } else {
        hide();
    }
}

// Called before either animation is asked for, so that a trigger left over from an earlier press
// doesn't get in its way.
void LongPressFeedback::ResetTriggers() {
    auto* machine = Get<Engine::StateMachine>();
    if (!machine) return;
    machine->ResetTrigger(UIAnimations::SHOW_TRIGGER_NAME);
    machine->ResetTrigger(UIAnimations::HIDE_TRIGGER_NAME);
}
