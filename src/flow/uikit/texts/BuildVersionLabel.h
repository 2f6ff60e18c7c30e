#pragma once

#include "engine/objects/Component.h"

// The version of the game: "v1.0(12)".
class BuildVersionLabel : public Engine::Component {
public:
    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(BuildVersionLabel, (Engine::Component), (), (), ())
};
