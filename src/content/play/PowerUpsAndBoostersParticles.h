/*
 * An asset that holds a list of power-up types with their particles, searched from the front
 * whenever particles are to be played.
 */
#pragma once

#include "core/UseFramework.h"
#include "engine/content/Resources.h"
#include "engine/register/Register.h"

// Which particles belong to which power-up.
class PowerUpsAndBoostersParticles : public Engine::Asset {
public:
    struct Entry {
        // An entry whose type is left unset counts as the hammer's.
        PowerupType pubType = PowerupType::Hammer;
        Engine::Ref<Engine::SceneObject> goParticles;

        BOOST_DESCRIBE_CLASS(Entry, (), (pubType, goParticles), (), ())
    };
    std::vector<Entry> pubParticles;

    void PlayParticles(PowerupType type, Engine::SceneObject* parent) const;

    BOOST_DESCRIBE_CLASS(PowerUpsAndBoostersParticles, (Engine::Asset), (pubParticles), (), ())
};
