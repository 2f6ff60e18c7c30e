#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Lets the events of a film's clip change the music.
class Soundtrack : public Engine::Component {
public:
    void PlayMusic(const std::string& event);

    BOOST_DESCRIBE_CLASS(Soundtrack, (Engine::Component), (PlayMusic), (), ())
};
