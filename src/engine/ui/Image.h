#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/ui/Graphic.h"

namespace Engine {

BOOST_DEFINE_ENUM_CLASS(FillKind, None, Horizontal, Vertical, Radial)

// A sprite of the interface. Its borders keep their size when it is stretched; as a bar or a dial it shows only a part.
// Without a sprite it is a surface of its colour.
class Image : public Graphic {
public:
    Engine::Sprite* Sprite() const { return sprite; }
    void SetSprite(Engine::Sprite* value);
    bool KeepAspect() const { return keepAspect; }
    void SetKeepAspect(bool value) { keepAspect = value; }
    // Bars fill from the left or from below, dials clockwise from the top; the other way round when reversed.
    FillKind Fill() const { return fill; }
    void SetFill(FillKind value) { fill = value; }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value) { fillAmount = std::clamp(value, 0.0f, 1.0f); }
    bool FillReversed() const { return fillReversed; }
    void SetFillReversed(bool value) { fillReversed = value; }
    // Where the picture is clearer than this, it doesn't catch the pointer.
    float OpacityThreshold() const { return opacityThreshold; }
    void SetOpacityThreshold(float value) { opacityThreshold = value; }

    // Takes the sprite's own size.
    void SetNativeSize();

    Vector2 PreferredSize(float width) const override;
    bool IsHit(Vector2 local) const override;

protected:
    void DrawInto(DrawList& list, const Area& area, Engine::Colour shown) override;

private:
    Area PictureArea(Area area) const;

    Ref<Engine::Sprite> sprite;
    bool keepAspect = false;
    FillKind fill = FillKind::None;
    float fillAmount = 1;
    bool fillReversed = false;
    float opacityThreshold = 0;

    BOOST_DESCRIBE_CLASS(Image, (Graphic), (SetNativeSize), (),
                         (sprite, keepAspect, fill, fillAmount, fillReversed, opacityThreshold))
};

}  // namespace Engine
