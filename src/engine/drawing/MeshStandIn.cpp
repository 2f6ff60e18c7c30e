#include "engine/drawing/MeshStandIn.h"

#include "engine/register/Register.h"

REGISTER_CLASS(Engine::Material)
REGISTER_CLASS(Engine::MeshStandIn)
REGISTER_CLASS(Engine::MeshRenderer)
REGISTER_CLASS(Engine::SkinnedMeshRenderer)

namespace Engine {

const std::vector<Ref<Material>>& MeshStandIn::Materials() {
    if (!ownMaterials) {
        for (Ref<Material>& material : materials) {
            if (material) material = Copy<Material>(material);
        }
        ownMaterials = true;
    }
    return materials;
}

void MeshStandIn::SetMaterials(std::vector<Ref<Material>> value) {
    materials = std::move(value);
    ownMaterials = true;
}

Bounds MeshStandIn::WorldBounds() const {
    if (!sprite) return {Host()->Position(), {0, 0, 0}};
    const Vector2 size = sprite->WorldSize();
    return BoundsOf(Host()->WorldMatrix(), {-sprite->Pivot() * size, size});
}

// Each material lays the picture over what the one before it drew, so that a night material darkens a body.
void MeshStandIn::Draw(DrawList& list) {
    DrawPlace place = Place(list.View());
    const glm::mat4& world = Host()->WorldMatrix();
    bool any = false;
    for (const Ref<Material>& material : materials) {
        if (!material) continue;
        any = true;
        place.queue = material->Queue();
        list.Begin(place);
        const Engine::Sprite* picture =
            material->Texture() ? material->Texture() : static_cast<Engine::Sprite*>(sprite);
        if (picture) list.AddSprite(*picture, world, colour * material->Colour());
    }
    if (any || !sprite) return;
    list.Begin(place);
    list.AddSprite(*sprite, world, colour);
}

}  // namespace Engine
