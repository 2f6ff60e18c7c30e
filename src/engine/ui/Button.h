#pragma once

#include "engine/Event.h"
#include "engine/input/Pointer.h"

namespace Engine {

class Graphic;

// What a button calls when it is pressed: a described member function of a component on the target, with at most one
// argument.
struct ButtonBinding {
    Ref<SceneObject> target;
    std::string operation;
    std::string argument;

    BOOST_DESCRIBE_STRUCT(ButtonBinding, (), (target, operation, argument))
};

// Can be pressed, as long as it and all groups above it are interactable.
class Button : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
public:
    Event<> OnClick;

    // False also when a group above is not. Setting it changes only the button's own switch.
    bool Interactable() const;
    void SetInteractable(bool value) { interactable = value; }
    // The look of its own while pressed (darker) or not interactable (paler).
    bool PressLook() const { return pressLook; }
    void SetPressLook(bool value);
    // The picture that shows the press look; the one on its own object when none is set.
    Engine::Graphic* Graphic() const;
    void SetGraphic(Engine::Graphic* value);

    // As if it had been clicked, if it is interactable.
    void Press();
    // The tint that its picture is drawn with now.
    Colour Tint() const;
    // Of the button whose picture this is; white when there is none.
    static Colour TintOf(const Engine::Graphic& graphic);

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnDisable() override;

private:
    bool interactable = true;
    bool pressLook = true;
    Ref<Engine::Graphic> graphic;
    std::vector<ButtonBinding> bindings;
    bool pressed = false;

    BOOST_DESCRIBE_CLASS(Button, (Component),
                         (Interactable, SetInteractable, PressLook, SetPressLook, Graphic, SetGraphic, Press), (),
                         (interactable, pressLook, graphic, bindings))
};

}  // namespace Engine
