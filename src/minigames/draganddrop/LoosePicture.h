#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Particles;
}
class UIDraggableImage;

// How a draggable picture feels in the hand: it lifts, leans into its way and sheds bits, and sails on when it is let
// go, so that a mere tap is seen to throw it aside too.
class LoosePicture : public Engine::Component {
public:
    float lift = 1.08f;                     // a factor on its size
    float toss = 420;                       // how far it sails, in reference pixels
    Engine::Ref<Engine::SceneObject> goal;  // it flies there instead
    Engine::Ref<Engine::Particles> bits;    // shared by the pictures of a game; they follow the one that is held

    void OnCreate() override;
    void OnUpdate() override;

private:
    void Lift(UIDraggableImage* image, const Engine::Pointer& pointer);
    void LetGo(UIDraggableImage* image, const Engine::Pointer& pointer);
    void MoveBitsHere() const;

    bool isHeld = false;
    Engine::Vector3 home{0, 0, 0};
    Engine::Quaternion homeRotation{1, 0, 0, 0};
    float trailingX = 0;  // lags behind the picture; the farther, the more it leans

    BOOST_DESCRIBE_CLASS(LoosePicture, (Engine::Component), (lift, toss, goal, bits), (), ())
};
