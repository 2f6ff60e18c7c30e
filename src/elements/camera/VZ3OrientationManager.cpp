#include "elements/camera/VZ3OrientationManager.h"

#include "engine/drawing/Screen.h"

namespace Gemvale::Core::Utils {

REGISTER_CLASS(VZ3OrientationManager)

void VZ3OrientationManager::OnUpdate() {
    const bool isLying = Engine::Screen::CurrentOrientation() == Engine::Screen::Orientation::Landscape;
    RaiseOnOrientationChanged(isLying ? VZ3ScreenOrientation::Landscape : VZ3ScreenOrientation::Portrait);
}

void VZ3OrientationManager::RaiseOnOrientationChanged(VZ3ScreenOrientation newOrientation) {
    if (newOrientation == CurrentOrientation) return;
    OnOrientationChanged(newOrientation);
    CurrentOrientation = newOrientation;
}

}  // namespace Gemvale::Core::Utils
