#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"

namespace Engine {

// A flat picture in place of a model, with the materials that the game gives to models. The first material colours
// the picture; each further one tints it, as strongly as its alpha says.
class MeshStandIn : public Renderer {
public:
    Engine::Sprite* Sprite() const { return sprite; }
    void SetSprite(Engine::Sprite* value) { sprite = value; }
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    bool FlipX() const { return flipX; }
    void SetFlipX(bool value) { flipX = value; }

    // As they were given, at least one; a change shows on everybody who has them.
    const std::vector<Ref<Material>>& SharedMaterials() const;
    Material* SharedMaterial() const { return SharedMaterials().front(); }
    void SetSharedMaterial(Material* value);
    void SetMaterials(std::vector<Ref<Material>> value) { materials = std::move(value); }
    // Its own: those that it still shares are replaced by copies.
    const std::vector<Ref<Material>>& Materials();

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

private:
    const Engine::Sprite* Picture() const;
    bool IsTiled() const { return tiled.x > 0 && tiled.y > 0; }
    Area Shape(const Engine::Sprite& picture) const;  // in its own space
    glm::mat4 Pose() const;

    Ref<Engine::Sprite> sprite;
    Engine::Colour colour;
    bool flipX = false;
    bool glow = false;    // adds light to what lies behind it
    Vector2 tiled{0, 0};  // the picture repeats over an area of this size, in world units
    mutable std::vector<Ref<Material>> materials;
    std::vector<Ref<Material>> own;

    BOOST_DESCRIBE_CLASS(MeshStandIn, (Renderer), (), (), (sprite, colour, flipX, glow, tiled, materials))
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
