/*
 * Hands the names of sounds on to the listeners of OnPostEvent.
 */
#include "services/sound/SoundEventDispatcher.h"

namespace Gemvale::Sounds {

REGISTER_CLASS(SoundEventDispatcher)

void SoundEventDispatcher::PostEvent(const std::string& eventName) {
    if (!eventName.empty()) OnPostEvent(eventName);
}

}  // namespace Gemvale::Sounds
