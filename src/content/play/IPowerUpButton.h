#pragma once

#include "core/UseFramework.h"

// A power-up's button in the level's display, as the board knows it.
class IPowerUpButton {
public:
    virtual ~IPowerUpButton() = default;
    virtual PowerupType TypeOfPowerUp() const = 0;
    virtual Engine::SceneObject* ButtonObject() const = 0;
    virtual void StartAnimation() = 0;  // it has been chosen
};
