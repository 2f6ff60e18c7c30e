#include "matching/AbstractController.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(AbstractController)

void AbstractController::OnCreate() {
    if (autoInit) Initialize(false);
}

void AbstractController::OnDestroy() {
    Clean();
}

void AbstractController::Initialize(bool forceInit) {
    if (initialized && !forceInit) return;
    InitializeController();
    initialized = true;
    OnInitialized();
}

}  // namespace Gemvale::Core::Controller
