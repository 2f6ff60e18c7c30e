/*
 * Passes the event's name on to the sound manager, and does nothing without one.
 */
#include "flow/scenes/Soundtrack.h"

#include "services/sound/SoundManager.h"

REGISTER_CLASS(Soundtrack)

void Soundtrack::PlayMusic(const std::string& event) {
    if (SoundManager* sound = SoundManager::Instance()) sound->PlayMusic(event);
}
