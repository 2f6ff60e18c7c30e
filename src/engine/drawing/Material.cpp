#include "engine/drawing/Material.h"

REGISTER_CLASS(Engine::Material)

namespace Engine {

Material* Material::Plain() {
    static Ref<Material> plain;
    if (!plain) {
        plain = CreateAsset<Material>();
        plain->SetName("Plain");
    }
    return plain;
}

}  // namespace Engine
