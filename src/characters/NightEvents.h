#pragma once

#include <vector>

#include "core/LockCounter.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class Material;
class MeshRenderer;
}  // namespace Engine

// Any time of day but broad daylight: it lasts while this is active.
class NightEvents : public Engine::Component {
public:
    static Match3Engine::LockCounter isNight;
    static Engine::Event<> OnLightsChanged;

    static bool AreLightsOn() { return bool(lit); }

    // By its place in the lists of materials: night, afternoon, sunrise.
    void SetEnvironment(int environment);
    void ConfigureLights(bool lights);

    void OnEnable() override { isNight.Lock(); }
    void OnDisable() override { isNight.Unlock(); }

private:
    static inline Engine::Ref<NightEvents> lit;  // lights go out with their scene

    std::vector<Engine::Ref<Engine::Material>> environmentsMaterials;
    std::vector<Engine::Ref<Engine::Material>> environmentsMaterialsLow;  // for weak devices
    Engine::Ref<Engine::MeshRenderer> meshEnvironment;
    Engine::Ref<Engine::SceneObject> lightsPivot;

    BOOST_DESCRIBE_CLASS(NightEvents, (Engine::Component), (), (),
                         (environmentsMaterials, environmentsMaterialsLow, meshEnvironment, lightsPivot))
};

// A lamp that stands somewhere else than with the environment's lights: its children are on while those are.
class NightLight : public Engine::Component {
public:
    void OnCreate() override;

private:
    void Switch();

    BOOST_DESCRIBE_CLASS(NightLight, (Engine::Component), (), (), ())
};
