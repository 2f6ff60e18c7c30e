#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/tween/Tween.h"

namespace Engine {
class StateMachine;
}

// Lets a button give way under the finger and come back when it is released. Added by the button itself.
class UIButtonClickScale : public Engine::Component,
                           public Engine::PointerDownHandler,
                           public Engine::PointerUpHandler,
                           public Engine::BeginDragHandler,
                           public Engine::DragHandler {
public:
    void OnCreate() override;
    void OnDisable() override;
    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnBeginDrag(const Engine::Pointer& pointer) override { OnPointerUp(pointer); }
    void OnDrag(const Engine::Pointer&) override {}  // a drag is only told to who hears of its moves, too

    void FinishPreviousTween();

private:
    bool IsDriven() const;
    void GiveBackAnimator();

    Engine::Vector3 originalScale{1, 1, 1};
    bool pressed = false;
    Engine::Tween tweener;
    // What moves the button otherwise; it rests while the button is held.
    Engine::Ref<Engine::StateMachine> anim;
    bool animatorDisabled = false;

    BOOST_DESCRIBE_CLASS(UIButtonClickScale, (Engine::Component), (), (), ())
};
