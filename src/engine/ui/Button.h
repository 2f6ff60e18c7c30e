#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {

class Graphic;

// What a button calls when it is pressed: a described member function of the target's components, with at most one
// argument.
struct ButtonBinding {
    Ref<SceneObject> target;
    std::string operation;
    std::string argument;

    BOOST_DESCRIBE_CLASS(ButtonBinding, (), (target, operation, argument), (), ())
};

// Can be pressed, as long as it and all groups above it are interactable.
class Button : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
public:
    Event<> OnClick;

    // False also when a group above is not. Setting it changes only the button's own switch.
    bool Interactable() const;
    void SetInteractable(bool value) { interactable = value; }
    // A look of its own: darker while pressed, paler while switched off.
    bool PressLook() const { return pressLook; }
    void SetPressLook(bool value);

    // As if it had been clicked: nothing happens when it is not interactable.
    void Press();

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    bool interactable = true;
    bool pressLook = true;
    Ref<Engine::Graphic> graphic;  // has the press look; none: the one on its own object
    std::vector<ButtonBinding> bindings;
    bool pressed = false;

    BOOST_DESCRIBE_CLASS(Button, (Component), (Press), (), (interactable, pressLook, graphic, bindings))
};

}  // namespace Engine
