#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

class FovFixer;

// Keeps things that hang before a camera at their place in its view when that is fitted to another window.
class HUDGuide : public Engine::Component {
public:
    void Fit();
    // Where it is now counts as its place in the view for which the scene was made.
    void AddObject(Engine::SceneObject* object);

    void OnStart() override;

private:
    Engine::Ref<FovFixer> fovFixer;  // the one beside it when unset
    std::vector<Engine::Ref<Engine::SceneObject>> objects;
    std::vector<Engine::Vector3> objectsOriginalPos;

    BOOST_DESCRIBE_CLASS(HUDGuide, (Engine::Component), (), (), (fovFixer, objects))
};
