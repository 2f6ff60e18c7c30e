/*
 * Watches the size of the screen in every update and raises an event with the orientation when it
 * differs from the last one seen.
 */
#include "services/device/OrientationListener.h"

#include "engine/Game.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

REGISTER_CLASS(OrientationListener)

namespace {

Engine::Ref<OrientationListener> instance;

// Lets the next run make its own listener.
const Engine::Game::Reset forgetsListener([] { instance = {}; });

}  // namespace

OrientationListener* OrientationListener::Instance() {
    // Asks whether it was ever set, not whether it still lives, so a destroyed listener isn't
    // replaced within the run.
    if (!instance.WasSet()) {
        Engine::SceneObject* object = Engine::NewObject("OrientationListener");
        instance = object->AddComponent<OrientationListener>();
        Engine::KeepAcrossScenes(object);
    }
    return instance;
}

ScreenOrientation OrientationListener::GetCurrentOrientation() {
    // A square screen counts as Portrait.
    const bool lies = Engine::Screen::Height() < Engine::Screen::Width();
    return lies ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

void OrientationListener::OnUpdate() {
    // The remembered size starts at 0 x 0, so the first update with a real size raises the event
    // too. A resize that keeps the orientation also raises it.
    if (Engine::Screen::Width() == screenWidth && Engine::Screen::Height() == screenHeight) return;
    screenWidth = Engine::Screen::Width();
    screenHeight = Engine::Screen::Height();
    OnOrientationChanged(GetCurrentOrientation());
}
