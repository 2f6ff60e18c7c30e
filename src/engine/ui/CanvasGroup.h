#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

// Makes everything below its object more or less transparent, and can keep the buttons there from being pressed.
class CanvasGroup : public Component {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool Interactable() const { return interactable; }
    void SetInteractable(bool value) { interactable = value; }
    // Whether elements below it catch the pointer.
    bool CatchesPointer() const { return catchesPointer; }
    void SetCatchesPointer(bool value) { catchesPointer = value; }

    // Of all groups on the object and above it, together.
    static float AlphaAt(const SceneObject* object);
    static bool InteractableAt(const SceneObject* object);
    static bool CatchesPointerAt(const SceneObject* object);

private:
    float alpha = 1;
    bool interactable = true;
    bool catchesPointer = true;

    BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (), (), (alpha, interactable, catchesPointer))
};

}  // namespace Engine
