#include "engine/ui/RawImage.h"

#include "engine/register/Register.h"

namespace Engine {

REGISTER_CLASS(RawImage)

Vector2 RawImage::PreferredSize(float /*width*/) const {
    return texture ? Vector2(texture->Width(), texture->Height()) : Vector2(0, 0);
}

void RawImage::DrawInto(DrawList& list, const Area& area, Engine::Colour shown) {
    const glm::mat4& world = Host()->WorldMatrix();
    if (!texture) {
        list.AddPicture(nullptr, world, area, shown);
        return;
    }
    const Vector2 pixels{texture->Width(), texture->Height()};
    const auto corner = [&](float x, float y) {
        const Vector2 place = area.min + area.size * Vector2(x, y);
        const Vector2 inTexture = part.min + part.size * Vector2(x, y);
        return DrawList::Vertex{Vector3(world * glm::vec4(place, 0, 1)), pixels * Vector2(inTexture.x, 1 - inTexture.y),
                                shown};
    };
    const DrawList::Vertex corners[] = {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
    const int indices[] = {0, 1, 2, 0, 2, 3};
    list.AddTriangles(texture, corners, indices);
}

}  // namespace Engine
