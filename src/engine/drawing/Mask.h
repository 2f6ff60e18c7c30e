#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

// A rectangle that hides the layers which it names where they lie behind it; what is nearer than the mask stays, and so
// does everything on other layers. It turns with its object.
class Mask : public Component {
public:
    Vector2 Size() const { return size; }
    void SetSize(Vector2 value) { size = value; }
    const std::vector<std::string>& Layers() const { return layers; }
    void SetLayers(std::vector<std::string> value) { layers = std::move(value); }

private:
    Vector2 size{1, 1};               // in world units, around the object's position
    std::vector<std::string> layers;  // of scene objects, or sorting layers

    BOOST_DESCRIBE_CLASS(Mask, (Component), (), (), (size, layers))
};

}  // namespace Engine
