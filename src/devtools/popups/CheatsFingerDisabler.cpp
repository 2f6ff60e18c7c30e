/*
 * Toggles the cheat elements on a gesture, telling listeners through a static event and switching
 * the frame counter on the same object, and averages the frame rate which that counter writes.
 */
#include "devtools/popups/CheatsFingerDisabler.h"

#include "engine/Time.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(CheatsFingerDisabler)
REGISTER_CLASS(FPSCounter, .Requires<Engine::Text>())

Engine::Event<bool> CheatsFingerDisabler::OnEnableCheats;

void CheatsFingerDisabler::OnCreate() {
    // Outside debug builds the component removes itself, so the gesture has no effect there.
    if (!Engine::IsDebugBuild()) Engine::Destroy(this);
}

void CheatsFingerDisabler::OnUpdate() {
    namespace Input = Engine::Input;
    lastShowHide += Engine::Time::Delta();
    const bool isAsked = std::ssize(Input::Touches()) == fingersToDisable || Input::KeyHeld(Engine::Key::F3);
    // A gesture that is held toggles again each time more than a second has passed.
    if (!isAsked || lastShowHide <= MIN_TIME_TO_SHOW_HIDE) return;
    lastShowHide = 0;
    showingElements = !showingElements;
    OnEnableCheats(showingElements);
    if (auto* counter = Get<FPSCounter>()) counter->SetEnabled(showingElements);
}

void FPSCounter::OnUpdate() {
    if (!Engine::Window::IsOpen()) return;
    frames++;
    seconds += Engine::Time::RealDelta();
    // Averaged over at least half a second: 30 frames in 0.5 seconds show 60 fps.
    if (seconds < 0.5f) return;
    Get<Engine::Text>()->SetContent(Engine::Format("{0:F0} fps", float(frames) / seconds));
    frames = 0;
    seconds = 0;
}

void FPSCounter::OnDisable() {
    // Otherwise the last figure would stay in the text.
    Get<Engine::Text>()->SetContent("");
}
