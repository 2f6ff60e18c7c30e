#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

class Sprite;

enum class FillKind { None, Horizontal, Vertical, Radial };
BOOST_DESCRIBE_ENUM(FillKind, None, Horizontal, Vertical, Radial)

// A sprite of the interface. Its borders keep their size when it is stretched; as a bar or a dial it shows only a part.
class Image : public Graphic {
public:
    Engine::Sprite* Sprite() const;
    void SetSprite(Engine::Sprite* value);
    bool KeepAspect() const { return keepAspect; }
    void SetKeepAspect(bool value) { keepAspect = value; }
    // Bars fill from the left or from below, dials clockwise from the top; the other way round when reversed.
    FillKind Fill() const { return fill; }
    void SetFill(FillKind value) { fill = value; }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value);
    bool FillReversed() const { return fillReversed; }
    void SetFillReversed(bool value) { fillReversed = value; }
    // Parts of the picture that are clearer than this don't catch the pointer.
    float OpacityThreshold() const { return opacityThreshold; }
    void SetOpacityThreshold(float value) { opacityThreshold = value; }

    // Takes the sprite's own size.
    void SetNativeSize();

    bool IsHit(Vector2 local) const override;
    Vector2 PreferredSize(float width) const override;

private:
    Ref<Engine::Sprite> sprite;
    bool keepAspect = false;
    FillKind fill = FillKind::None;
    float fillAmount = 1;
    bool fillReversed = false;
    float opacityThreshold = 0;

    BOOST_DESCRIBE_CLASS(Image, (Graphic),
                         (Sprite, SetSprite, KeepAspect, SetKeepAspect, Fill, SetFill, FillAmount, SetFillAmount,
                          FillReversed, SetFillReversed, OpacityThreshold, SetOpacityThreshold, SetNativeSize),
                         (), (sprite, keepAspect, fill, fillAmount, fillReversed, opacityThreshold))
};

}  // namespace Engine
