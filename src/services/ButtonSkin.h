#pragma once

#include "engine/objects/Component.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// The parts of a button that chooses a skin.
class ButtonSkin : public Engine::Component {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::Image> skinImg;
    Engine::Ref<Engine::SceneObject> goSelected;
    Engine::Ref<Engine::SceneObject> goLocked;

    BOOST_DESCRIBE_CLASS(ButtonSkin, (Engine::Component), (title, skinImg, goSelected, goLocked), (), ())
};
