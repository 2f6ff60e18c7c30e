#include "engine/ui/RawImage.h"

#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(RawImage)

Vector2 RawImage::PreferredSize(float /*width*/) const {
    return texture ? Vector2(texture->Width(), texture->Height()) : Vector2(0, 0);
}

void RawImage::DrawInto(DrawList& list, const Area& area, Engine::Colour shown) {
    const glm::mat4& world = Host()->WorldMatrix();
    if (texture) {
        list.AddTexture(*texture, world, area, shown, part);
    } else {
        list.AddPicture(nullptr, world, area, shown);
    }
}

}  // namespace Engine
