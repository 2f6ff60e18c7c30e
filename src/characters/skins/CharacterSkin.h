#pragma once

#include "core/LockCounter.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Gives a body its night look for as long as the night lasts. It stands beside the body's parts, not above them.
class CharacterSkin : public Engine::Component {
public:
    void OnStart() override;

private:
    void OnNightEnabled(Match3Engine::LockCounter* night);

    BOOST_DESCRIBE_CLASS(CharacterSkin, (Engine::Component), (), (), ())
};
