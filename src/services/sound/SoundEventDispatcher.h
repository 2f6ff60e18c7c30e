#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/objects/Event.h"

namespace Gemvale::Sounds {

// Where the board says what could be heard; whoever listens makes it a sound.
class SoundEventDispatcher : public Core::Utils::Singleton<SoundEventDispatcher> {
public:
    Engine::Event<const std::string&> OnPostEvent;

    // An empty name is ignored, and so is one that nobody listens to.
    void PostEvent(const std::string& eventName);

    BOOST_DESCRIBE_CLASS(SoundEventDispatcher, (Core::Utils::Singleton<SoundEventDispatcher>), (), (), ())
};

}  // namespace Gemvale::Sounds
