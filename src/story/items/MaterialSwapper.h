#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Material;
}

// Gives a group of models other materials when the story says so: fresh paint for the whole house.
class MaterialSwapper : public Engine::Component {
public:
    struct MaterialSwap {
        Engine::Ref<Engine::Material> fromMaterial;
        Engine::Ref<Engine::Material> toMaterial;

        BOOST_DESCRIBE_CLASS(MaterialSwap, (), (fromMaterial, toMaterial), (), ())
    };

    void Swap();
    // A copy of a material goes by the name of what it was copied from.
    static std::string CleanedMaterialName(std::string name);

    void OnCreate() override;

private:
    Engine::Ref<Engine::SceneObject> parentObject;
    std::vector<MaterialSwap> swaps;
    std::map<std::string, Engine::Ref<Engine::Material>> materials;  // by the name of the one that they replace

    BOOST_DESCRIBE_CLASS(MaterialSwapper, (Engine::Component), (), (), (parentObject, swaps))
};
