#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

// Brings a portrait to life: it blinks now and then, and its mouth moves while it talks. Two small pictures do it,
// which cover the eyes and the mouth of the large one on the same object.
class DialogPortrait : public Engine::Component {
public:
    // Drawn in the same frame as the portrait. Either may be missing.
    void SetPictures(Engine::Sprite* eyesShut, Engine::Sprite* mouthOpen);
    void SetTalking(bool value) { talks = value; }

    void OnLateUpdate() override;

private:
    Engine::Ref<Engine::Image> lids;
    Engine::Ref<Engine::Image> lips;
    float untilLidsMove = 0;
    float untilLipsMove = 0;
    bool talks = false;

    BOOST_DESCRIBE_CLASS(DialogPortrait, (Engine::Component), (), (), (lids, lips))
};
