/*
 * Searches the templates in order, skips empty references and returns a new instance of the first
 * match, so callers don't get the shared template itself.
 */
#include "elements/powerups/PowerUpsProvider.h"

#include "elements/powerups/AbstractPowerUp.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(PowerUpsProvider)

AbstractPowerUp* PowerUpsProvider::GetPowerUp(const std::string& id) const {
    for (const auto& powerUp : PowerUpsAvailables) {
        if (powerUp && powerUp->id == id) return Engine::Instantiate(powerUp.Readable());
    }
    return nullptr;
}

}  // namespace Gemvale::Core::PowerUps
