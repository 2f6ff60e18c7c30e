#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

class Texture;

// Shows a whole texture: a film, or what a camera has drawn. Without one it is a plain surface of its colour.
class RawImage : public Graphic {
public:
    Engine::Texture* Texture() const;
    void SetTexture(Engine::Texture* value);
    // The part that is shown, as fractions from the lower left corner.
    Area Part() const { return part; }
    void SetPart(Area value) { part = value; }

private:
    Ref<Engine::Texture> texture;
    Area part{{0, 0}, {1, 1}};

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (Part, SetPart), (), (texture, part))
};

}  // namespace Engine
