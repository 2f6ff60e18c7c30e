#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Engine {
class Camera;
class Image;
}  // namespace Engine
class UIAnimations;

// Tells a long press from a tap. A tap is handed on to the UIButtonClick on the same object.
class UILongPress : public Engine::Component,
                    public Engine::PointerDownHandler,
                    public Engine::PointerUpHandler,
                    public Engine::BeginDragHandler,
                    public Engine::DragHandler {
public:
    enum class Phase { Detecting, Started, Finished, Cancelled };

    static constexpr float MinTimeForEvaluate = 0.15f;       // from which a press counts as a long one, in real time
    static constexpr float LongPressGestureDuration = 0.7f;  // and how much longer it has to last

    // Each object's own event comes before the one for all.
    Engine::Event<UILongPress*> OnLongPressStarted;
    Engine::Event<UILongPress*, float> OnLongPressUpdated;  // progress, below 1
    Engine::Event<UILongPress*> OnLongPressFinished;        // the finger is still down
    Engine::Event<UILongPress*> OnLongPressCanceled;
    static Engine::Event<UILongPress*> OnAnyLongPressStarted;
    static Engine::Event<UILongPress*, float> OnAnyLongPressUpdated;
    static Engine::Event<UILongPress*> OnAnyLongPressFinished;
    static Engine::Event<UILongPress*> OnAnyLongPressCanceled;

    // The press that is followed, or none.
    const Engine::Pointer& CurrentGesture() const { return currentGesture; }
    // Ends it as if the finger had slipped away.
    void Cancel() { phase = Phase::Cancelled; }

    void OnStart() override;
    void OnEnable() override { currentGesture = nullptr; }
    void OnDisable() override { Cancel(); }
    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnBeginDrag(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer&) override {}

private:
    Engine::Routine FollowPress();
    void Advance();
    void EndPress(Phase previous);

    Engine::Pointer currentGesture;
    Phase phase = Phase::Detecting;
    bool pointerDown = false;
    float gestureTimestamp = 0;

    BOOST_DESCRIBE_CLASS(UILongPress, (Engine::Component), (), (), ())
};

// Presses its object in a little during a long press.
class UILongPressScale : public Engine::Component {
public:
    void OnCreate() override;

private:
    void OnStarted(UILongPress* press);
    void OnEnded(UILongPress* press);

    Engine::Vector3 myScale{1, 1, 1};
    float scaleRatio = 0.95f;

    BOOST_DESCRIBE_CLASS(UILongPressScale, (Engine::Component), (), (), (scaleRatio))
};

// The ring under the finger that fills during any long press.
class LongPressFeedback : public Engine::Component {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnStarted(UILongPress* press);
    void OnUpdated(UILongPress* press, float progress);
    void OnFinished(UILongPress* press);
    void OnCanceled(UILongPress* press);
    void Stop();
    void ResetTriggers();

    Engine::Ref<Engine::Camera> cam;
    Engine::Ref<Engine::Image> pivot;
    Engine::Ref<Engine::SceneObject> rootPivot;

    BOOST_DESCRIBE_CLASS(LongPressFeedback, (Engine::Component), (), (), (cam, pivot))
};
