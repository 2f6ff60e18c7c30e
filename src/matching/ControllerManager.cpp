/*
 * Keeps the level's controllers in a list without duplicates, sets them up in its order and cleans
 * up those that are taken out.
 */
#include "matching/ControllerManager.h"

#include <algorithm>

namespace Gemvale::Core::Controller {

REGISTER_CLASS(ControllerManager)

void ControllerManager::LoadControllers() {
    // A controller may list another one while it is set up.
    for (std::size_t i = 0; i < controllers.size(); i++) {
        if (AbstractController* controller = controllers[i]) controller->Initialize(false);
    }
}

void ControllerManager::RegisterController(AbstractController* controller) {
    const Engine::Ref<AbstractController> entry(controller);
    if (std::find(controllers.begin(), controllers.end(), entry) != controllers.end()) return;
    // Listed before it is set up, so that it can be found during its own setup, and registering it
    // again from there changes nothing.
    controllers.push_back(entry);
    controller->Initialize(false);
}

void ControllerManager::UnregisterController(AbstractController* controller) {
    // Only a controller that was listed is cleaned, so a second call does nothing.
    if (std::erase(controllers, Engine::Ref<AbstractController>(controller)) > 0) controller->Clean();
}

}  // namespace Gemvale::Core::Controller
