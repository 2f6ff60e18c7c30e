/*
 * Draws a texture, or a part of it, over the rectangle or fitted into it, and a plain coloured
 * surface where there is no texture.
 */
#include "engine/ui/RawImage.h"

#include <algorithm>

#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(RawImage)

Vector2 RawImage::PreferredSize(float /*width*/) const {
    return texture ? Vector2(texture->Width(), texture->Height()) : Vector2(0, 0);
}

void RawImage::DrawInto(DrawList& list, const Area& area, Engine::Colour shown) {
    const glm::mat4& world = Host()->WorldMatrix();
    if (texture) {
        const Vector2 own = PreferredSize(0) * part.size;
        const bool isFitted = keepAspect && own.x > 0 && own.y > 0;
        // The smaller ratio lets both sides fit: 200 by 100 in a square of 100 is scaled by 0.5 to
        // 100 by 50, and is then centred.
        const Vector2 size = isFitted ? own * std::min(area.size.x / own.x, area.size.y / own.y) : area.size;
        list.AddTexture(*texture, world, isFitted ? Area{area.Centre() - size * 0.5f, size} : area, shown, part);
    } else {
        list.AddPicture(nullptr, world, area, shown);
    }
}

}  // namespace Engine
