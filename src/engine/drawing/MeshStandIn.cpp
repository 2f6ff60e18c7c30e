/*
 * Draws a flat picture coloured by a list of materials. Draw folds the materials into one colour,
 * then adds the picture to the draw list as a sprite or as tiles; an ambient first material makes
 * it tint the scene instead. Picture, Shape and Pose serve both Draw and WorldBounds, so what is
 * drawn and what is measured agree.
 */
#include "engine/drawing/MeshStandIn.h"

#include "engine/register/Register.h"

REGISTER_CLASS(Engine::MeshStandIn)
REGISTER_CLASS(Engine::MeshRenderer)
REGISTER_CLASS(Engine::SkinnedMeshRenderer)

namespace Engine {
namespace {

// A colour as a filter: its alpha says how strong it is.
Colour Tint(Colour colour) {
    // At alpha 0 the result is white and changes nothing; at alpha 0.5 a red of 0 becomes 0.5.
    return {Lerp(1.0f, colour.r, colour.a), Lerp(1.0f, colour.g, colour.a), Lerp(1.0f, colour.b, colour.a), 1};
}

}  // namespace

const std::vector<Ref<Material>>& MeshStandIn::SharedMaterials() const {
    // Filled in on first request, so that callers can rely on front().
    if (materials.empty()) materials.push_back(Material::Plain());
    return materials;
}

const std::vector<Ref<Material>>& MeshStandIn::Materials() {
    SharedMaterials();
    for (Ref<Material>& material : materials) {
        // Copies are remembered in own, so a second call leaves them as they are. Empty entries
        // stay empty.
        if (!material || std::ranges::count(own, material)) continue;
        material = Copy<Material>(material);
        own.push_back(material);
    }
    return materials;
}

void MeshStandIn::SetSharedMaterial(Material* value) {
    SharedMaterials();
    materials.front() = value;
}

const Sprite* MeshStandIn::Picture() const {
    const Material* first = materials.empty() ? nullptr : static_cast<Material*>(materials.front());
    return first && first->Texture() ? first->Texture() : static_cast<Engine::Sprite*>(sprite);
}

Area MeshStandIn::Shape(const Engine::Sprite& picture) const {
    const Vector2 size = IsTiled() ? tiled : picture.WorldSize();
    // The pivot is a fraction of the size and lies at the origin: size (2, 4) with pivot (0.5, 0)
    // starts at (-1, 0).
    return {-picture.Pivot() * size, size};
}

glm::mat4 MeshStandIn::Pose() const {
    glm::mat4 world = Host()->WorldMatrix();
    // Turning the x axis around mirrors the picture about its pivot.
    if (flipX) world[0] = -world[0];
    return world;
}

Bounds MeshStandIn::WorldBounds() const {
    const Engine::Sprite* picture = Picture();
    return picture ? BoundsOf(Pose(), Shape(*picture)) : Bounds{Host()->Position(), Zero};
}

void MeshStandIn::Draw(DrawList& list) {
    Engine::Colour shade = colour;
    int queue = DrawPlace().queue;
    bool hasOwnLight = false;
    for (std::size_t i = 0; i < materials.size(); i++) {
        const Material* material = materials[i];
        if (!material) continue;
        hasOwnLight |= material->IsOwnLight();
        if (i > 0) {
            if (!shines) shade = shade * Tint(material->Colour());
        } else if (material->IsAmbient()) {
            // Nothing is drawn then, and the materials after it aren't looked at.
            return list.AddAmbient(Tint(colour * material->Colour()));
        } else {
            shade = shade * material->Colour();
            queue = material->Queue();
        }
    }
    const Engine::Sprite* picture = Picture();
    if (!picture) return;
    DrawPlace place = Place(list.View());
    place.queue = queue;
    place.glow = glow;
    if (hasOwnLight) place.lit = false;
    // The place must be set before the picture is added, as it holds for what follows.
    list.Begin(place);
    if (IsTiled()) {
        list.AddTiled(*picture, Pose(), Shape(*picture), shade);
    } else {
        list.AddSprite(*picture, Pose(), shade);
    }
}

}  // namespace Engine
