#include "engine/drawing/SpriteRenderer.h"

#include "engine/register/Register.h"

REGISTER_CLASS(Engine::SpriteRenderer)

namespace Engine {

Area SpriteRenderer::Shape() const {
    if (!sprite) return {};
    const Vector2 shown = size.x > 0 && size.y > 0 ? size : sprite->WorldSize();
    return {-sprite->Pivot() * shown, shown};
}

Bounds SpriteRenderer::WorldBounds() const {
    return BoundsOf(Host()->WorldMatrix(), Shape());
}

void SpriteRenderer::Draw(DrawList& list) {
    if (!sprite || colour.a <= 0) return;
    list.Begin(Place(list.View()));
    const Area shape = Shape();
    if (sprite->HasBorder() && size.x > 0) {
        list.AddBordered(*sprite, Host()->WorldMatrix(), shape, colour, 1 / Sprite::PixelsPerUnit);
    } else {
        glm::mat4 world = Host()->WorldMatrix();
        if (flipX) world[0] = -world[0];
        list.AddPicture(sprite, world, shape, colour);
    }
}

}  // namespace Engine
