#pragma once

#include "engine/input/Pointer.h"

namespace Engine {

// Tells the things on screen what the pointer does to them. Each scene has one; while it is disabled nothing is told.
class EventSystem : public Component {
public:
    // The first enabled one, or none.
    static EventSystem* Current();

    // Screen pixels, on a screen 720 wide, that a pressed pointer has to move before it drags.
    float DragThreshold() const { return dragThreshold; }
    void SetDragThreshold(float value) { dragThreshold = value; }

    // The topmost thing at a point of the screen that catches the pointer, whether it handles anything or not.
    static SceneObject* TargetAt(Vector2 screen, Vector3* worldPoint = nullptr);

    void OnDisable() override;

private:
    float dragThreshold = 10;

    BOOST_DESCRIBE_CLASS(EventSystem, (Component), (DragThreshold, SetDragThreshold), (), (dragThreshold))
};

}  // namespace Engine
