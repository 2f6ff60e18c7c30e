#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// A sprite that is seen only where its mask is opaque: the clean glass, where a camera has drawn the strokes of a cloth
// on a clear ground. Both fill the rectangle.
class MaskedImage : public Graphic {
public:
    Engine::Sprite* Sprite() const { return sprite; }
    void SetSprite(Engine::Sprite* value) { sprite = value; }
    Engine::Texture* Mask() const { return mask; }
    void SetMask(Engine::Texture* value) { mask = value; }

    Vector2 PreferredSize(float width) const override;

protected:
    void DrawInto(DrawList& list, const Area& area, Engine::Colour shown) override;

private:
    bool Compose();

    Ref<Engine::Sprite> sprite;
    Ref<Engine::Texture> mask;
    RenderTexture composed;

    BOOST_DESCRIBE_CLASS(MaskedImage, (Graphic), (), (), (sprite, mask))
};

}  // namespace Engine
