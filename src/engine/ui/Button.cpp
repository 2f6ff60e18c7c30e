/*
 * Turns pointer events into presses and shows the button's state as a tint on a graphic. A click
 * runs Press, which raises OnClick first and then sends the bindings in order. Down and up only
 * set a flag, which OnLateUpdate reads to choose the tint.
 */
#include "engine/ui/Button.h"

#include "engine/objects/Scene.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER_CLASS(ButtonBinding)
REGISTER_CLASS(Button)

bool Button::Interactable() const {
    return interactable && Enabled() && CanvasGroup::InteractableAt(Host());
}

void Button::SetPressLook(bool value) {
    pressLook = value;
    if (value) return;
    // The tint is put back once here, because OnLateUpdate no longer touches the graphic while the
    // look is off.
    if (Engine::Graphic* picture = graphic ? static_cast<Engine::Graphic*>(graphic) : Get<Engine::Graphic>()) {
        picture->SetTint({});
    }
}

void Button::Press() {
    if (!Interactable() || !Host()->ActiveInHierarchy()) return;
    OnClick.Raise();
    const auto called = bindings;  // a call may end the button
    for (const ButtonBinding& binding : called) {
        if (!binding.target) continue;
        if (binding.argument.empty()) {
            Send(binding.target, binding.operation);
        } else {
            Send(binding.target, binding.operation, binding.argument);
        }
    }
}

void Button::OnPointerDown(const Pointer&) {
    // Decided once at the start, so a button that becomes interactable while held doesn't begin to
    // look pressed.
    pressed = Interactable();
}

void Button::OnPointerUp(const Pointer&) {
    pressed = false;
}

void Button::OnPointerClick(const Pointer&) {
    Press();
}

void Button::OnLateUpdate() {
    if (!pressLook) return;
    Engine::Graphic* picture = graphic ? static_cast<Engine::Graphic*>(graphic) : Get<Engine::Graphic>();
    if (!picture) return;
    // Groups switch whole popups off while they move; that should not be seen.
    picture->SetTint(!interactable ? Colour{0.8f, 0.8f, 0.8f, 0.6f}
                     : pressed     ? Colour{0.82f, 0.82f, 0.82f, 1}
                                   : Colour{});
}

void Button::OnDisable() {
    // Without this, a button disabled while held could still look pressed when it is enabled
    // again.
    pressed = false;
}

}  // namespace Engine
