#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"

namespace Engine {

// What a stand-in's surface looks like. Several may share one; Copy gives one of their own.
class Material : public Asset {
public:
    // That of stand-ins which name none: it shows a picture as it is.
    static Material* Plain();

    const std::string& Shader() const { return shader; }
    void SetShader(std::string value) { shader = std::move(value); }
    // With the shader "Ambient" it is the light of an hour: its colour tints all that the camera draws but what shines.
    bool IsAmbient() const { return shader == "Ambient"; }
    // With the shader "OwnLight" it is a light that its wearers carry with them: the hour's doesn't reach them.
    bool IsOwnLight() const { return shader == "OwnLight"; }
    Engine::Colour Colour() const { return colour; }
    void SetColour(Engine::Colour value) { colour = value; }
    // Takes the place of the stand-in's own picture.
    Sprite* Texture() const { return texture; }
    void SetTexture(Sprite* value) { texture = value; }
    // Later ones are drawn over earlier ones that stand at the same place.
    int Queue() const { return queue; }
    void SetQueue(int value) { queue = value; }

private:
    std::string shader = "Sprite";
    Engine::Colour colour;
    Ref<Sprite> texture;
    int queue = 3000;

    BOOST_DESCRIBE_CLASS(Material, (Asset), (), (), (shader, colour, texture, queue))
};

}  // namespace Engine
