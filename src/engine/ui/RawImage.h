#pragma once

#include "engine/drawing/Texture.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// Shows a whole texture: a film, or what a camera has drawn. Without one it is a surface of its colour.
class RawImage : public Graphic {
public:
    Engine::Texture* Texture() const { return texture; }
    void SetTexture(Engine::Texture* value) { texture = value; }
    // The part that is shown, as fractions from the lower left corner.
    Area Part() const { return part; }
    void SetPart(Area value) { part = value; }
    // The whole picture is then fitted into the rectangle, and not stretched over it.
    void SetKeepAspect(bool value) { keepAspect = value; }

    Vector2 PreferredSize(float width) const override;

protected:
    void DrawInto(DrawList& list, const Area& area, Engine::Colour shown) override;

private:
    Ref<Engine::Texture> texture;
    Area part{{0, 0}, {1, 1}};
    bool keepAspect = false;

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (texture, part, keepAspect))
};

}  // namespace Engine
