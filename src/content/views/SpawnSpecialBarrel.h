#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// The picture of a barrel that holds a special tile. Each hit takes off one of its hoops.
class SpawnSpecialBarrel : public Engine::Component {
public:
    int nLayers = 0;  // with so many hoops it is the one to show
    std::vector<Engine::Ref<Engine::SceneObject>> rings;
    std::vector<Engine::Ref<Engine::SceneObject>> effectsDestroyBarrel;  // one for each ring

    // The first that is still there.
    void HideBarrelRing();

private:
    BOOST_DESCRIBE_CLASS(SpawnSpecialBarrel, (Engine::Component), (nLayers, rings, effectsDestroyBarrel), (), ())
};
