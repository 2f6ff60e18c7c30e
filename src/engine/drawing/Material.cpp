#include "engine/drawing/Material.h"

REGISTER_CLASS(Engine::Material)

namespace Engine {

Material* Material::Plain() {
    static auto* plain = new Material;  // outlives all scenes
    return plain;
}

}  // namespace Engine
