/*
 * Sets each controller up once, at creation if autoInit is set or else when Initialize is called,
 * and cleans up on destruction.
 */
#include "matching/AbstractController.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(ControllerBase)
REGISTER_CLASS(AbstractController)

void ControllerBase::OnCreate() {
    if (autoInit) Initialize(false);
}

void ControllerBase::OnDestroy() {
    Clean();
}

void ControllerBase::Initialize(bool forceInit) {
    if (initialized && !forceInit) return;
    InitializeController();
    initialized = true;
}

void AbstractController::Initialize(bool forceInit) {
    // Tested here as well, because the base returns without a word and OnInitialized would then be
    // raised on every repeated call.
    if (initialized && !forceInit) return;
    ControllerBase::Initialize(forceInit);
    OnInitialized();
}

}  // namespace Gemvale::Core::Controller
