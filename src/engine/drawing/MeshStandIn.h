#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"

namespace Engine {

// A flat picture in place of a model, with the materials that the game gives to models.
class MeshStandIn : public Renderer {
public:
    Engine::Sprite* Sprite() const { return sprite; }
    void SetSprite(Engine::Sprite* value) { sprite = value; }
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }

    // As authored; a change shows on everybody who has them.
    const std::vector<Ref<Material>>& SharedMaterials() const { return materials; }
    // Its own: copied from the shared ones when first asked for.
    const std::vector<Ref<Material>>& Materials();
    void SetMaterials(std::vector<Ref<Material>> value);
    Material* SharedMaterial() const { return materials.empty() ? nullptr : static_cast<Material*>(materials[0]); }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    Ref<Engine::Sprite> sprite;
    Engine::Colour colour;
    std::vector<Ref<Material>> materials;
    bool ownMaterials = false;

    BOOST_DESCRIBE_CLASS(MeshStandIn, (Renderer), (), (), (sprite, colour, materials))
};

// A thing of the scenery.
class MeshRenderer : public MeshStandIn {
    BOOST_DESCRIBE_CLASS(MeshRenderer, (MeshStandIn), (), (), ())
};

// The body of a character.
class SkinnedMeshRenderer : public MeshStandIn {
    BOOST_DESCRIBE_CLASS(SkinnedMeshRenderer, (MeshStandIn), (), (), ())
};

}  // namespace Engine
