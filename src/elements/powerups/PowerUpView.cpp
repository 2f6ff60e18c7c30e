/*
 * Keeps the power-up it belongs to and calls back from Use at once, so a plain view delays
 * nothing.
 */
#include "elements/powerups/PowerUpView.h"

#include "elements/powerups/AbstractPowerUp.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(PowerUpView)

void PowerUpView::Init(AbstractPowerUp* powerUp) {
    if (powerUp) owner = powerUp;
}

void PowerUpView::Use(Engine::Action endCallback) {
    endCallback();
}

}  // namespace Gemvale::Core::BoardComponent
