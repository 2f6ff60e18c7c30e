#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// What the events of a clip can ask for. Switched off while a clip is jumped over.
class AnimationEvents : public Engine::Component {
public:
    void ActivateObject(const std::string& objectId);
    void SendSoundEvent(const std::string& event);

    BOOST_DESCRIBE_CLASS(AnimationEvents, (Engine::Component), (ActivateObject, SendSoundEvent), (), ())
};
