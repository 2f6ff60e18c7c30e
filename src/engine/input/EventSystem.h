#pragma once

#include "engine/input/Pointer.h"
#include "engine/register/Register.h"

namespace Engine {

class Camera;

// Tells the things on screen what the pointer does to them. Each scene has one; while it is disabled nothing is told.
class EventSystem : public Component {
public:
    // The first enabled one, or none.
    static EventSystem* Current();

    // How far a pressed pointer has to move before it drags, in pixels of the reference screen.
    float DragThreshold() const { return dragThreshold; }
    void SetDragThreshold(float value) { dragThreshold = value; }

    // The topmost thing at a point of the screen that catches the pointer, whether it handles anything or not.
    static SceneObject* TargetAt(Vector2 screen);

    // What a finger does. Called by the engine's input, which has taken it from the window or from a program.
    void Press(int finger, Vector2 screen);
    // In place of a press, for a made-up finger: it drags what lies at the other point at once, and never clicks.
    void Grab(int finger, Vector2 screen, Vector2 target);
    void Move(int finger, Vector2 screen);
    void Release(int finger, Vector2 screen);
    void OnDisable() override { touches.clear(); }

private:
    struct Touch {
        Pointer pointer;
        Vector2 told{0, 0};         // the position in the last event
        Ref<SceneObject> pressed;   // hears of the release
        Ref<SceneObject> dragged;   // hears of the drag
        Ref<SceneObject> collider;  // was pressed, whatever lies above it
    };
    static Touch NewTouch(int finger, Vector2 screen);
    Touch* Find(int finger);
    void Advance(Touch& touch, Vector2 screen);

    float dragThreshold = 20;
    std::vector<Touch> touches;

    BOOST_DESCRIBE_CLASS(EventSystem, (Component), (), (), (dragThreshold))
};

}  // namespace Engine
